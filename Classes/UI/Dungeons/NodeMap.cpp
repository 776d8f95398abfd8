#include "Classes/UI/Dungeons/NodeMap.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/UI/Base/FrameManager.h"

NodeMap NodeMap::load(const std::string& file) {
    NodeMap map;
    const auto document = Tinyxml_loader::LoadTiXmlCodument(FrameManager::Instance()->folder() + file);
    const Row places = Row(document).child(), roads = places.next();
    for (Row row : places)
        map.places.push_back({.id = row.u16("ID"), .at = {float(row.i32("X")), float(row.i32("Y"))}});
    for (Row row : roads) {
        Road road{.from = row.u16("Id0"), .to = row.u16("Id1")};
        for (Row stone : row) road.stones.push_back({float(stone.i32("XX")), float(stone.i32("YY"))});
        map.roads.push_back(std::move(road));
    }
    return map;
}
