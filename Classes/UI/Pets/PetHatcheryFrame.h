// The window of the Egg Loft: its three nests, and the eggs that wait for one.
#pragma once

#include <array>

#include "Classes/Net/NetCenter/PetsMessages.h"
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

    void Refresh() override;                  // called when the nests have changed
    void RespUpdatePetEggInfo();              // called when the eggs beside the nests have changed
    void RespOpenEgg() { m_lock.release(); }  // called when the server has opened an egg, or refused
    void Update(float seconds);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    static constexpr int Nests = 3;  // numbered from 0; in the layout, from 1

    // --- Nests
    void _updateHatchInfoUI();  // shows all nests
    void _updateHatchSlot(int slot);
    void showTime();
    void eggClick(int slot);    // opens an egg that has hatched, else the pop-up about it
    void speedClick(int slot);  // offers to open the egg at once, for sparks

    // --- Eggs that wait for a nest
    void _updateEggUI();
    // Opens the pop-up about an egg of this type; if the player has none, opens the window to draw eggs.
    void _eggTypeClickEvt(int type);

    // --- The pop-up about one egg
    void _showPopHatchInfo(int slot, int type);  // `slot`: its nest, or `NoHatchSlot`
    void _updatePopUI();
    void showPopPrice(int gems);   // sparks to open the egg now; 0: the button shows no price
    int _getPopHatchTime() const;  // seconds that the egg still needs in a nest
    void hidePop();
    void _hatchClickEvt();  // puts the egg into a nest
    void openClick();
    // Opens an egg at once, for sparks. `type`: the kind of an egg that isn't in a nest yet.
    void payForEgg(int gems, int slot, int type = 0);

    // --- Animations
    void _updateEggBreathingTime(float seconds);  // lets an egg without a nest move from time to time
    void _playEggBreathingAnim(D_Control* egg);
    void _playEggCompleteEffect(int slot);  // lets an egg that is ready shake
    void stopEgg(int slot);

    D_Canvas* m_main = nullptr;
    InnerPop m_pop;
    int m_popSlot = NoHatchSlot;         // the nest of the egg in the pop-up, or `NoHatchSlot`
    int m_popType = 0;                   // type of the egg in the pop-up
    LayoutPosition m_captionAt;          // position of the caption "Open" beside its price
    float m_nextEggAnimation = 0;        // seconds until an egg moves
    std::array<Effects, Nests> m_ready;  // effects on eggs that have hatched, by nest
    // Locked while a hatched egg is being opened.
    RequestLock m_lock{nullptr, RequestLock::Pays};
};
