import { cityName, countyName, provinceName } from '@packages/tavlo-core-app/place'

/** Sample data for the demonstration pages. These parcels are not in any service. */
export const sampleParcels = [
  {
    landId: '9901211002019900001',
    landName: '示范田东块',
    owner: '王示范',
    landArea: '2.08',
    village: `${provinceName}-${cityName}-${countyName}-青禾镇-柳湾村`,
    longitude: '110.441200',
    latitude: '35.451800',
  },
  {
    landId: '9901211002019900002',
    landName: '示范田西块',
    owner: '王示范',
    landArea: '3.46',
    village: `${provinceName}-${cityName}-${countyName}-青禾镇-柳湾村`,
    longitude: '110.438600',
    latitude: '35.451500',
  },
] as const
