// What was won flies from where it lay to the town's bag.
//
//     m_flights.start(this, {{get("RewardItem_1"), {RewardItem, item, 3}}}, [this] { Refresh(); });
#pragma once

#include <functional>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/base/Ref.h"

class BaseFrame;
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
    // Nobody arrives any more.
    void stop();

private:
    D_Image* picture(BaseFrame* screen);

    std::vector<D_Image*> m_pictures;  // of the screen; hidden ones are free
    Effects m_shine;
};
