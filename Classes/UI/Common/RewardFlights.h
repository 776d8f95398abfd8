// What was won flies from where it lay to the town's bag, and the whole window shines.
//
//     m_flights.start(this, {{get("RewardItem_1"), {RewardItem, item, 3}}}, [this] { Refresh(); });
//
// What somebody only takes shines where it lay, so that the next one can still be read and taken.
//
//     m_flights.take(this, {{row->Find("Reward"), content}});
//
// What a player asks for may lie in a list that has moved on before the server has answered:
//
//     m_flights.prepare(flightsFrom(row->Find<D_Canvas>("Rewards"), rewards), [=] { return task->isDone(); });
//     m_flights.startGranted(this);  // in Refresh()
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/base/Ref.h"
#include "engine/base/Geometry.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_Image;

class RewardFlights : public engine::Ref {
public:
    struct Flight {
        D_Control* from;
        Goods reward;
    };
    // `arrived` is called once the first is there, or at once when there is nothing to see. Those that still
    // fly take no notice.
    void start(BaseFrame* screen, const std::vector<Flight>& flights, std::function<void()> arrived = {});
    void take(BaseFrame* screen, const std::vector<Flight>& flights);
    // They wait where they lie now until they are granted.
    void prepare(const std::vector<Flight>& flights, std::function<bool()> isGranted);
    void startGranted(BaseFrame* screen);
    // Nobody arrives any more, and nobody waits.
    void stop();

private:
    struct Start {
        engine::Point from;  // in the window
        Goods reward;
    };
    struct Prepared {
        std::vector<Start> starts;
        std::function<bool()> isGranted;
    };
    static std::vector<Start> startsOf(const std::vector<Flight>& flights);
    enum Joy { Taken, Won };
    void fly(BaseFrame* screen, const std::vector<Start>& starts, Joy joy,
             std::function<void()> arrived = {});
    D_Image* picture(BaseFrame* screen);

    std::vector<D_Image*> m_pictures;  // of the screen; hidden ones are free
    std::vector<Prepared> m_prepared;
    Effects m_shine;
};

// All that showRewards has laid into the cells.
std::vector<RewardFlights::Flight> flightsFrom(D_Canvas* cells, std::span<const Goods> rewards);
