// The parts of the map of the war for territory: forts, the roads between them, and the line-ups of the
// player and his guild. They get their state from `ConsortiaTerritoryMgr`.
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
    // Copies the layout's template for `fort.show`. Map 2 has pictures of its own.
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
    // Lights the road where one of the player's line-ups still has to march, now or later.
    void refresh();
    bool joins(int a, int b) const { return (m_from == a && m_to == b) || (m_from == b && m_to == a); }
    // Returns the position of a line-up that has covered `part` of the road (0 to 1), beginning at the fort
    // `from`.
    engine::Point pointAt(int from, float part) const;

private:
    int m_from, m_to;
    std::vector<D_Image*> m_images;
    std::vector<engine::Point> m_points;
    std::vector<float> m_distance;  // the distance of each point from the first one
    std::vector<uint8_t> m_lit;
};

// A line-up, in its fort or on the road.
class Ty_UI_Troop {
public:
    // `looks` is the name of a template. The player's own line-ups show a number, those of others a name.
    Ty_UI_Troop(BaseFrame* frame, D_Canvas* place, const char* looks, const std::string& id);
    void setName(const std::string& name);
    void hide();
    // Called on every frame. Draws the line-up at its fort, with the offset `beside`, or on the road while
    // `secondsLeft` is above 0.
    void update(float seconds, const TerritoryLineup& troop, float secondsLeft, engine::Point beside,
                const std::list<Ty_UI_Fort>& forts, const std::vector<Ty_UI_FortLine>& lines);

private:
    D_Canvas* m_canvas;
    float m_step = 0;  // seconds until the next picture of a march
    int m_picture = 0;
};
