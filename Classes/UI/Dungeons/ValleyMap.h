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
    // Called when the player taps the flag of an open stage.
    void onTap(std::function<void(uint16_t dungeon)> tapped) { m_tapped = std::move(tapped); }

    // Shows the valley with what the player has reached by now, and chooses no stage. False if there is no
    // map of this valley.
    bool show(const T_DungenGroup& valley);
    void clear();
    // Marks a stage as chosen; 0: no stage.
    void choose(uint16_t dungeon);
    uint16_t chosen() const { return m_chosen; }

private:
    // Replaces the last map by an empty one; returns false if it can't.
    bool begin(const T_DungenGroup& valley);
    void addRoads(const NodeMap& map, bool isNew);  // `isNew` false: only updates which roads are lit
    void addStage(uint16_t dungeon, engine::Point at);
    // `isStrong`: the stage has a better reward, and another flag.
    void addClosedStage(uint16_t dungeon, engine::Point at, const char* picture, bool isStrong);
    void placeOnMap(D_Control* control, engine::Point at) const;
    // Adds a flag to the map. `tag` is also the flag's name: the stage's id, negated for a closed stage.
    D_Canvas* addFlag(const char* model, int tag, engine::Point at);
    D_Canvas* flag(uint16_t dungeon) const;  // the flag of an open stage, else null
    void tapped(D_Control* flag);
    void shine(uint16_t dungeon);  // updates the stage's light

    D_Canvas* m_canvas = nullptr;
    D_Canvas* m_map = nullptr;  // the map that is shown, with the valley's id as its tag; null: none
    D_ListBox* m_list = nullptr;
    std::map<uint16_t, NodeMap> m_maps;  // by valley
    uint16_t m_chosen = 0;
    std::function<void(uint16_t)> m_tapped;
};
