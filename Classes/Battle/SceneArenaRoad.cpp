#include "Classes/Battle/SceneArenaRoad.h"

#include "Classes/Data/Newest.h"
#include "Classes/Data/TableRegistry.h"

SceneArenaRoad* SceneArenaRoad::Instance() {
    static Newest<SceneArenaRoad> road;
    return road.get();
}

SceneArenaRoad::SceneArenaRoad() {
    auto document = readNewest("qz_data/ArenaRoad.xml");
    const Row root(document);
    m_honor[CampAttacker] = root.i32("Winhonor");
    m_honor[CampDefender] = root.i32("Losehonor");
    for (Row road : root) {
        const int32_t type = road.i32("Type");
        if (type < 0 || type >= int(m_roads.size())) continue;
        for (Row point : road)
            m_roads[size_t(type)].push_back({int16_t(point.i32("PosX")), int16_t(point.i32("PosY"))});
    }
}
