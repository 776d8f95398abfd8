// What stands on the map of the war for territory: forts, the roads between them, and the line-ups of the player
// and his club. Each looks at the war by itself whenever something has changed there.
#pragma once

#include <cstdint>
#include <list>
#include <string>
#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "engine/base/Geometry.h"

class BaseFrame;
class D_Canvas;
class D_Image;
struct T_Ty_FortData;
struct T_Ty_FortLineData;
struct TerritoryLineup;

class Ty_UI_Fort {
public:
    // The looks are copied from one of the templates by how much the fort counts.
    Ty_UI_Fort(BaseFrame* frame, D_Canvas* place, const T_Ty_FortData& fort, int map);
    void refresh();
    D_Canvas* canvas() const { return m_canvas; }
    int fort() const { return m_fort; }

private:
    D_Canvas* m_canvas;
    int m_fort;
    bool m_isCamp;
    Effects m_fight, m_rally;
};

class Ty_UI_FortLine {
public:
    Ty_UI_FortLine(BaseFrame* frame, D_Canvas* place, const T_Ty_FortLineData& line);
    // Lit where somebody still has to go, and wherever he will go on.
    void refresh();
    bool joins(int a, int b) const { return (m_from == a && m_to == b) || (m_from == b && m_to == a); }
    // Where somebody is who has gone so far on his way from there.
    engine::Point pointAt(int from, float part) const;

private:
    int m_from, m_to;
    std::vector<D_Image*> m_images;
    std::vector<engine::Point> m_points;
    std::vector<float> m_distance;  // from the first point
    std::vector<uint8_t> m_lit;
};

class Ty_UI_Troop {
public:
    // The looks are the name of a template. The player's own line-ups bear a number, those of others a name.
    Ty_UI_Troop(BaseFrame* frame, D_Canvas* place, const char* looks, const std::string& id);
    void setName(const std::string& name);
    void hide();
    // Every frame. It stands so far beside its fort, or runs for as long as it isn't there.
    void update(float seconds, const TerritoryLineup& troop, float secondsLeft, engine::Point beside,
                const std::list<Ty_UI_Fort>& forts, const std::vector<Ty_UI_FortLine>& lines);

private:
    D_Canvas* m_canvas;
    float m_step = 0;
    int m_picture = 0;
};
