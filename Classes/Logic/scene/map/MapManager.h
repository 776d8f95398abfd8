// Every map by its number, and the descriptions that have been read.
#pragma once

#include <map>
#include <memory>

#include <tinyxml2.h>

#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/Ref.h"

class NormalMap;

class MapManager {
public:
    static MapManager* GetInstance();

    // Null for a map that isn't in the list.
    const MapInfo* GetMapInfo(int map) const;
    const tinyxml2::XMLDocument* GetMapXml(int map);
    // Also null when the description can't be shown. The ground comes at once, or by LoadMap.
    engine::Ptr<NormalMap> GetMap(int map, bool loadAll);

private:
    MapManager();

    std::map<int, MapInfo> m_maps;
    std::map<int, std::unique_ptr<tinyxml2::XMLDocument>> m_descriptions;
};
