// Finds maps by id, and reads their descriptions.
#pragma once

#include <map>
#include <memory>

#include "Classes/Data/DataFile.h"
#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/map/MapInfo.h"
#include "Classes/Logic/scene/map/NormalMap.h"

class MapManager {
public:
    static MapManager* GetInstance();

    // Return a map's entry in the list of maps, and its description. Null for unknown ids.
    const MapInfo* GetMapInfo(int map) const;
    const DataFile* GetMapXml(int map);
    // Reads all descriptions, so that scenes open without a delay.
    void CheckMap();
    // Returns the ids of the nodes that a map's description lists, each with its row there. If a node has no
    // id in the file, its id is that of the node before it plus one.
    std::vector<std::pair<int, Row>> GetMapNodes(int map);
    // Returns the map of a town with this skin; the usual map for 0 and for skins that this version doesn't
    // have.
    int mapOfSkin(int skin) const;
    // Returns the map that lists this game state; `map` if none does.
    int mapInState(int map, int state) const;
    // Makes a map. Null if its id is unknown or its description can't be shown.
    template <class Map = NormalMap>
    engine::Ptr<Map> GetMap(int map, GroundLoading loading = GroundLoading::AtOnce) {
        auto layer = engine::Ptr<Map>::adopt(new Map);
        return show(*layer, map, loading) ? layer : nullptr;
    }

private:
    MapManager();
    // Shows a map on a new layer. False for an unknown id or a description that can't be shown.
    bool show(NormalMap& layer, int map, GroundLoading loading);

    std::map<int, MapInfo> m_maps;
    // The descriptions that were read so far, by the map's id.
    std::map<int, std::unique_ptr<DataFile>> m_descriptions;
};
