// The map of one valley of the Fog Road: a flag for each stage, the roads between them, and the stage that
// the player has chosen.
#pragma once

#include <functional>
#include <map>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Dungeons/NodeMap.h"

class D_Image;
class D_ListBox;
struct T_DungenGroup;

class ValleyMap : public engine::Ref {
public:
    // `canvas` contains the map's list, and the models for flags and roads.
    void attach(D_Canvas* canvas);
    void onTap(std::function<void(uint16_t dungeon)> tapped) { m_tapped = std::move(tapped); }

    // False if there is no map of this valley.
    bool show(const T_DungenGroup& valley);
    void clear();
    // Marks a stage as chosen; 0: no stage.
    void choose(uint16_t dungeon);
    uint16_t chosen() const { return m_chosen; }

private:
    void addRoads(const NodeMap& map, bool fresh);
    void addStage(uint16_t dungeon, engine::Point at);
    void placeOnMap(D_Control* control, engine::Point at) const;
    D_Canvas* addCopy(const char* of, int name, engine::Point at);
    D_Canvas* flag(uint16_t dungeon) const;
    void tapped(D_Control* flag);
    void shine(uint16_t dungeon);

    D_Canvas *m_canvas = nullptr, *m_map = nullptr;
    D_ListBox* m_list = nullptr;
    std::map<uint16_t, NodeMap> m_maps;  // by valley
    uint16_t m_chosen = 0;
    std::function<void(uint16_t)> m_tapped;
};
