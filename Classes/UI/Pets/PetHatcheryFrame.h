// The window of the Egg Loft: its three nests, and the eggs that wait for one.
#pragma once

#include <array>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Refreshable.h"

class PetHatcheryFrame : public FormBase, public Refreshable {
public:
    PetHatcheryFrame() : FormBase("PetHatchery.xml") {}
    static PetHatcheryFrame* Instance() { return single<PetHatcheryFrame>(); }

    void Refresh() override;
    void RespUpdatePetEggInfo();
    void RespOpenEgg() { m_lock.release(); }
    void Update(float seconds);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _updateHatchInfoUI();
    void _updateHatchSlot(int slot);
    void _updateEggUI();
    void showTime();
    void eggClick(int slot);
    void speedClick(int slot);
    void _eggTypeClickEvt(int type);
    void _hatchClickEvt();
    void openClick();
    // Opens an egg at once, for sparks. `type`: the kind of an egg that isn't in a nest yet.
    void payForEgg(int gems, int slot, int type = 0);
    void _showPopHatchInfo(int slot, int type);
    void _updatePopUI();
    int _getPopHatchTime() const;
    void hidePop();
    void _updateEggBreathingTime(float seconds);
    void _playEggBreathingAnim(D_Control* egg);
    void _playEggCompleteEffect(int slot);
    void stopEgg(int slot);

    D_Canvas* m_main = nullptr;
    InnerPop m_pop;
    int m_popSlot = -1,          // nest of the egg in the pop-up; -1: the egg isn't in a nest
        m_popType = 0;           // type of the egg in the pop-up
    LayoutPosition m_captionAt;  // position of the caption "Open" beside its price
    float m_nextEggAnimation = 0;
    std::array<Effects, 3> m_ready;
    RequestLock m_lock{nullptr, RequestLock::Pays};
};
