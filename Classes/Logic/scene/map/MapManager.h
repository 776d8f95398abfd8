// Every map by its number, and the descriptions that have been read.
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

    // Null for a map that isn't in the list.
    const MapInfo* GetMapInfo(int map) const;
    const DataFile* GetMapXml(int map);
    // Reads all descriptions, so that no scene has to wait for its own.
    void CheckMap();
    // What the description puts there besides the ground, with its numbers. The first that is given begins to
    // count.
    std::vector<std::pair<int, Row>> GetMapNodes(int map);
    // Of a hill with this skin: the plain hill's for a skin that this client hasn't got, or for none.
    int mapOfSkin(int skin) const;
    // What a game state is played on: its map, or one that the list has for this state, with the same cells.
    int mapInState(int map, int state) const;
    // Also null when the description can't be shown. The ground comes at once, or by LoadMap.
    template <class Map = NormalMap>
    engine::Ptr<Map> GetMap(int map, bool loadAll) {
        auto layer = engine::Ptr<Map>::adopt(new Map);
        return show(*layer, map, loadAll) ? layer : nullptr;
    }

private:
    MapManager();
    bool show(NormalMap& layer, int map, bool loadAll);

    std::map<int, MapInfo> m_maps;
    std::map<int, std::unique_ptr<DataFile>> m_descriptions;
};
