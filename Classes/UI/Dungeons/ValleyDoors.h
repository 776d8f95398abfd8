// The valleys of one tab of the Fog Road, each behind a door, with a gift if the player can take one there.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class D_Canvas;
class D_ListBox;
struct T_DungenGroup;

class ValleyDoors : public engine::Ref {
public:
    void attach(D_ListBox* list) { m_list = list; }
    // Called when the player taps a door, or the gift on it. `valley`: its id.
    void onOpen(std::function<void(uint16_t valley)> open) { m_open = std::move(open); }
    void onGift(std::function<void(uint16_t valley, D_Control* gift)> take) { m_take = std::move(take); }

    void show(int tab);  // lists the valleys of an `E_DungenGroupTab`
    void refresh();      // shows what the player has reached by now
    // The controls for gifts on the doors in view, also the hidden ones. Their tags are the valleys' ids.
    std::vector<D_Control*> giftsInView() const;

private:
    void refreshDoor(D_Canvas* door, const T_DungenGroup& valley);

    D_ListBox* m_list = nullptr;
    int m_tab = 0;                        // an `E_DungenGroupTab`
    std::map<uint16_t, Effects> m_glows;  // around the gifts, by valley
    std::function<void(uint16_t)> m_open;
    std::function<void(uint16_t, D_Control*)> m_take;
};
