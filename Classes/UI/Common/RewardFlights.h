// Lets the pictures of prizes fly from their cells to the town's bag, while the whole window shines.
//
//     m_flights.start(this, {{get("Reward_1"), reward}}, [this] { Refresh(); });
//
// For rewards that the player only takes, just their cells shine, so that he can read and take the next one.
//
//     m_flights.take(this, {{row->Find("Reward"), content}});
//
// A list may have changed before the server grants a reward. So the flight is prepared with the request, and
// starts later:
//
//     m_flights.prepare(flightsFrom(row->Find<D_Canvas>("Rewards"), rewards), [=] { return task->isDone(); });
//     m_flights.startGranted(this);  // in Refresh()
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_Image;

// Each object is for one screen, since its pictures are controls of that screen. Each call gets this screen.
class RewardFlights : public engine::Ref {
public:
    struct Flight {
        D_Control* from;  // where the picture begins
        Goods reward;
    };
    // Lets the rewards fly to the town's bag, while the whole window shines. `arrived` is called when the
    // first reward has arrived, or at once if there is nothing to show. Flights under way go on.
    void start(BaseFrame* screen, const std::vector<Flight>& flights, std::function<void()> arrived = {});
    // As `start`, but only the cells shine.
    void take(BaseFrame* screen, const std::vector<Flight>& flights);
    // Stores where the rewards are now. `startGranted` starts them once `isGranted` returns true.
    void prepare(const std::vector<Flight>& flights, std::function<bool()> isGranted);
    void startGranted(BaseFrame* screen);
    bool isFlying() const;  // whether a picture is on its way
    // Stops all flights without calling `arrived`, and forgets the prepared ones. To be called when the
    // screen closes.
    void stop();

private:
    struct Start {
        engine::Point from;  // on the screen
        Goods reward;
    };
    struct Prepared {
        std::vector<Start> starts;
        std::function<bool()> isGranted;
    };
    static std::vector<Start> startsOf(const std::vector<Flight>& flights);
    // What shines: the cell of each reward, or the whole window.
    enum Shine { CellsShine, WindowShines };
    void fly(BaseFrame* screen, const std::vector<Start>& starts, Shine shine,
             std::function<void()> arrived = {});
    D_Image* unusedPicture(BaseFrame* screen);  // one of `m_pictures`, or a new one

    std::vector<D_Image*> m_pictures;  // controls of the screen; hidden ones can be used again
    std::vector<Prepared> m_prepared;
    Effects m_effects;
};

// Makes flights for the rewards that showRewards has shown in these cells.
std::vector<RewardFlights::Flight> flightsFrom(D_Canvas* cells, std::span<const Goods> rewards);
