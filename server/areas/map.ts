/*
 * Plays a small map service out of fixed tables: positions become addresses, words become places,
 * two positions become a distance, and a marker becomes a page. A position always resolves to the
 * nearest city of the list, so addresses are no finer than a city, while searched places also
 * carry a district code. The three JSON routes end in `answer`, which turns an undefined result
 * into the error status; helpers therefore return undefined instead of throwing.
 */
import { html } from 'hono/html'
import { distance, type Place } from '../earth'
import { area, type Call } from '../platform'
import { areaTree } from '../tables/areaTree'
import { stores } from '../tables/store/stores'

/** The cities that the map knows, with a point in their middle. */
const cities: [province: string, city: string, lat: number, lng: number][] = [
  ['北京市', '北京市', 39.9042, 116.4074],
  ['天津市', '天津市', 39.0842, 117.2009],
  ['河北省', '石家庄市', 38.0428, 114.5149],
  ['山西省', '太原市', 37.8706, 112.5489],
  ['内蒙古自治区', '呼和浩特市', 40.8424, 111.7492],
  ['辽宁省', '沈阳市', 41.8057, 123.4315],
  ['辽宁省', '大连市', 38.914, 121.6147],
  ['吉林省', '长春市', 43.8171, 125.3235],
  ['黑龙江省', '哈尔滨市', 45.8038, 126.5349],
  ['上海市', '上海市', 31.2304, 121.4737],
  ['江苏省', '南京市', 32.0603, 118.7969],
  ['江苏省', '苏州市', 31.2989, 120.5853],
  ['浙江省', '杭州市', 30.2741, 120.1551],
  ['浙江省', '宁波市', 29.8683, 121.544],
  ['浙江省', '温州市', 27.9938, 120.6993],
  ['安徽省', '合肥市', 31.8206, 117.2272],
  ['福建省', '福州市', 26.0745, 119.2965],
  ['福建省', '厦门市', 24.4798, 118.0894],
  ['江西省', '南昌市', 28.682, 115.8579],
  ['山东省', '济南市', 36.6512, 117.1201],
  ['山东省', '青岛市', 36.0671, 120.3826],
  ['河南省', '郑州市', 34.7466, 113.6254],
  ['湖北省', '武汉市', 30.5928, 114.3055],
  ['湖南省', '长沙市', 28.2282, 112.9388],
  ['广东省', '广州市', 23.1291, 113.2644],
  ['广东省', '深圳市', 22.5431, 114.0579],
  ['广东省', '东莞市', 23.0207, 113.7518],
  ['广西壮族自治区', '南宁市', 22.817, 108.3665],
  ['海南省', '海口市', 20.044, 110.1999],
  ['重庆市', '重庆市', 29.563, 106.5516],
  ['四川省', '成都市', 30.5728, 104.0668],
  ['贵州省', '贵阳市', 26.647, 106.6302],
  ['云南省', '昆明市', 24.8801, 102.8329],
  ['西藏自治区', '拉萨市', 29.652, 91.1721],
  ['陕西省', '西安市', 34.3416, 108.9398],
  ['甘肃省', '兰州市', 36.0611, 103.8343],
  ['青海省', '西宁市', 36.6171, 101.7782],
  ['宁夏回族自治区', '银川市', 38.4872, 106.2309],
  ['新疆维吾尔自治区', '乌鲁木齐市', 43.8256, 87.6168],
]

/**
 * Reads "lat,lng". Empty text gives a single 0 and no second number, so it counts as no position,
 * as does a half that is 0 or not a number.
 */
function read(text: string): Place | undefined {
  const [lat, lng] = text.split(',').map(Number)
  return lat && lng ? { lat, lng } : undefined
}

/**
 * A municipality is its own province, so 北京市 stands once, while 浙江省 and 杭州市 are joined. Without a
 * second argument the location is the middle of the city; `placeAt` hands in the position asked
 * for, which is then returned unchanged.
 */
const at = ([province, city, lat, lng]: (typeof cities)[number], location = { lat, lng }) => ({
  address: province === city ? city : province + city,
  location,
  ad_info: { province, city, location },
})

/** The place at a position: its nearest city. */
const placeAt = (position: Place) =>
  at(
    cities.toSorted(
      ([, , lat, lng], [, , otherLat, otherLng]) =>
        distance(position, { lat, lng }) - distance(position, { lat: otherLat, lng: otherLng }),
    )[0]!,
    position,
  )

/** A known store by its address, else the city that the address names. */
function find({ rows }: Call, address: string) {
  // The address has to be equal to the letter; a part of it falls through to the search by city.
  const store = rows(stores).find((each) => each.address === address)
  // The location stays that of the store, but the address in the answer is only its nearest city.
  if (store) return placeAt({ lat: Number(store.lat), lng: Number(store.lng) })
  // The last character is cut off, so 杭州 is enough to find 杭州市. Where an address names two cities,
  // the earlier one in the list wins, not the earlier one in the address.
  const city = cities.find(([, city]) => address.includes(city.slice(0, -1)))
  return city && at(city)
}

/** What stands in every town, a little way from its middle. */
const landmarks: [name: string, north: number, east: number][] = [
  ['人民广场', 0.002, 0.001],
  ['火车站', 0.011, 0.016],
  ['市民中心', -0.006, 0.009],
  ['中心医院', 0.005, -0.007],
  ['科技园', -0.018, 0.012],
  ['大学城', 0.024, -0.021],
  ['文创街区', -0.004, -0.012],
  ['商贸城', 0.009, 0.006],
]

/** The code of the district that an address names; empty where it names none. */
const districtOf = (address: string): string =>
  areaTree
    .flatMap(({ nodes = [] }) => nodes)
    .filter(({ label }) => address.includes(label ?? '-'))
    .flatMap(({ nodes = [] }) => nodes)
    .find(({ label }) => address.includes(label ?? '-'))?.value ?? ''

/** Stores and landmarks whose name or address holds the words, the nearest first. */
function placesNear({ rows }: Call, words: string, near?: Place) {
  // Same shape as the invented landmarks below, so that both can be searched and sorted as one
  // list.
  const known = rows(stores).map(({ title, address, lat, lng }) => ({
    title,
    address,
    location: { lat: Number(lat), lng: Number(lng) },
    ad_info: { adcode: districtOf(address ?? '') },
  }))
  // Every city gets all the landmarks, each moved from its middle: 人民广场 in 杭州市 lies at 30.2741 +
  // 0.002 = 30.2761 and 120.1551 + 0.001 = 120.1561.
  const towns = cities.flatMap(([province, city, lat, lng]) => {
    // Cities are looked up on the second level of the tree by their full name. One that is missing
    // there keeps its landmarks, but without a district and with an empty code.
    const town = areaTree.flatMap(({ nodes = [] }) => nodes).find(({ label }) => label === city)
    return landmarks.map(([name, north, east], index) => {
      // Deals the districts out in turn: with three of them, landmarks 0 to 7 get 0, 1, 2, 0, 1,
      // 2, 0, 1. An empty list makes the index NaN, so the district is undefined and the code of
      // the city steps in.
      const district = town?.nodes?.[index % town.nodes.length]
      return {
        title: city.replace(/市$/, '') + name,
        address: `${province === city ? '' : province}${city}${district?.label ?? ''}${name}`,
        location: { lat: lat + north, lng: lng + east },
        ad_info: { adcode: district?.value ?? town?.value ?? '' },
      }
    })
  })
  // Title and address are searched as one text. Empty words match everything.
  const found = [...known, ...towns].filter(({ title, address }) =>
    `${title}${address}`.includes(words),
  )
  // Without a position, distances count from the first match, and stores stand before landmarks.
  // The fixed point is reached only when nothing was found.
  const from = near ?? found[0]?.location ?? { lat: 30.2741, lng: 120.1551 }
  return found
    .map((place) => ({ ...place, distance: distance(from, place.location) }))
    .toSorted((a, b) => a.distance - b.distance)
    .slice(0, 20)
}

/** The service's own envelope: a status, and a text where it is not 0. */
const answer = (result: unknown, message: string) =>
  new Response(
    JSON.stringify(result ? { status: 0, message: 'ok', result } : { status: 347, message }),
    { headers: { 'content-type': 'application/json;charset=UTF-8' } },
  )

/** A map service with the few answers that the app asks for. */
export default area(({ get }) => {
  // A readable position wins; the address is looked at only without one.
  get('/outside/map/geocoder', (call) => {
    const position = read(call.text('location'))
    return answer(
      position ? placeAt(position) : find(call, call.text('address')),
      '没有找到这个地址',
    )
  })

  get('/outside/map/place', (call) =>
    answer(
      { places: placesNear(call, call.text('keyword').trim(), read(call.text('location'))) },
      '没有找到这个地点',
    ),
  )

  // Both positions must be readable. The distance sits inside an object, so 0 metres or the like
  // still counts as a result in `answer`.
  get('/outside/map/distance', ({ text }) => {
    const [from, to] = [read(text('from')), read(text('to'))]
    return answer(from && to && { elements: [{ distance: distance(from, to) }] }, '位置不正确')
  })

  /** Marks a place that the web edition has sent its visitor to. */
  get('/outside/map/uri/v1/marker', ({ text }) => {
    // Splits "coord:30.2,120.1;title:A;addr:B" into its three values. Text of another form leaves
    // all three empty, and the page is still shown. The s flag lets a value run over line breaks.
    const [, position = '', title = '', address = ''] =
      /^coord:(.*?);title:(.*?);addr:(.*)$/s.exec(text('marker')) ?? []
    // The `html` tag escapes the values put into it, which matters because they come straight from
    // the query.
    const page = html`<!doctype html>
      <html lang="zh-CN">
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <body style="margin: 0; padding: 15vh 24px; font: 16px/1.6 sans-serif; text-align: center">
          <h1 style="font-size: 20px">📍 ${title}</h1>
          <p>${address}</p>
          <p style="color: #888">${position}</p>
        </body>
      </html>`
    return new Response(String(page), { headers: { 'content-type': 'text/html;charset=UTF-8' } })
  })
})
