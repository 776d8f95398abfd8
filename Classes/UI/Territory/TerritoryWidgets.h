// The parts of the map of the war for territory: forts, the roads between them, and the line-ups of the
// player and his guild. They get their state from `ConsortiaTerritoryMgr`.
#pragma once

#include <list>
#include <string>
#include <vector>

#include "Classes/Logic/Territory/GraphRegion.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/base/Geometry.h"

class BaseFrame;
class D_Canvas;
class D_Image;
struct TerritoryFort;
struct TerritoryLineup;

// The constructors copy templates from the layout of `frame`, and add the copies to `layer`.

class Ty_UI_Fort {
public:
    // `map`: its number. Map 2 has pictures of its own.
    Ty_UI_Fort(BaseFrame* frame, D_Canvas* layer, const T_Ty_FortData& fort, int map);
    void refresh();
    D_Canvas* canvas() const { return m_canvas; }
    int id() const { return m_id; }

private:
    void showEffects(const TerritoryFort& fort);
    void showLineupCounts();

    D_Canvas* m_canvas;
    int m_id;
    bool m_isCamp;
    Effects m_fight, m_rally;
};

class Ty_UI_FortLine {
public:
    Ty_UI_FortLine(BaseFrame* frame, D_Canvas* layer, const T_Ty_FortLineData& road);
    // Lights the road where one of the player's line-ups still has to march, now or later.
    void refresh();
    bool joins(int a, int b) const { return m_road.joins(a, b); }
    // Returns the position of a line-up that has covered `part` of the road (0 to 1), beginning at the fort
    // `from`.
    engine::Point pointAt(int from, float part) const;

private:
    T_Ty_FortLineData m_road;
    std::vector<D_Image*> m_images;  // an image at each point of the road
    std::vector<engine::Point> m_points;
    std::vector<float> m_distance;  // distance from the road's first point to each point
    std::vector<bool> m_lit;        // which images are lit
};

struct TerritoryWidgets {
    std::list<Ty_UI_Fort> forts;  // a list, since effects can't be moved
    std::vector<Ty_UI_FortLine> roads;

    const Ty_UI_Fort* fort(int id) const;            // null for an unknown fort
    const Ty_UI_FortLine* road(int a, int b) const;  // null if no road joins these forts
};

// A line-up, in its fort or on the road.
class Ty_UI_Troop {
public:
    // `looks` is the name of a template, `id` that of the copy.
    Ty_UI_Troop(BaseFrame* frame, D_Canvas* layer, const char* looks, const std::string& id);
    // `name`: a number for the player's own line-ups, a name for others.
    void setName(const std::string& name);
    void hide();
    // Called on every frame. Draws the line-up on its road while `secondsLeft` is above 0, and then at its
    // fort with the offset `beside`, in units of layouts. `seconds`: since the last frame.
    void update(float seconds, const TerritoryLineup& lineup, float secondsLeft, engine::Point beside,
                const TerritoryWidgets& map);

private:
    void showRunner(float seconds, float movedX);

    D_Canvas* m_canvas;
    float m_untilStep = 0;  // seconds until the next picture of a march
    int m_picture = 0;
};
