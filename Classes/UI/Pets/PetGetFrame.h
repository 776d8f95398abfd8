// Shows the pets from an egg: it shakes and opens, and the pets fly out, the best last.
#pragma once

#include <deque>
#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"

class D_Canvas;
struct MSG_RESP_PET_OPEN_EGG;

class PetGetFrame : public BaseFrame {
public:
    PetGetFrame();
    static PetGetFrame* Instance() { return single<PetGetFrame>(); }

    // If an egg is being shown, the next one waits.
    void GoShowOpenEgg(const MSG_RESP_PET_OPEN_EGG& message);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    // `FromNest`: an egg that was opened in the hatchery, to which the player then returns.
    enum PetRewardShowType { NothingShown = -1, FromNest = 0 };
    struct RewardBatchPets {
        PetRewardShowType type = NothingShown;
        int egg = 2;  // its type, 1 to 3: see `E_PetEggTypeID`
        std::vector<uint16_t> pets;
    };
    enum State { Idle = 0, Flying = 1, AllShown = 2 };  // `Idle`: the next egg can be shown

    void _showRewardPets();  // shows the next egg, unless another one is being shown
    void _initBox();         // the egg appears, and `shakeBox` opens it
    void shakeBox();
    void _boxFlyEnd();          // called when the egg is open
    void _showNextItem(float);  // the next pet flies out on its card
    void _itemFlyEnd(size_t card);
    void _flyAllItemsEnd();
    void _updateBottomBtns();
    void enableButtons(bool on);
    void continueClick();  // opens the next egg
    void _tryExit();
    // Positions for this number of cards: centred in one row, or in two.
    std::vector<engine::Point> places(size_t count) const;

    std::deque<RewardBatchPets> m_waiting;
    RewardBatchPets m_batch;
    State m_state = Idle;
    size_t m_next = 0;  // the next card that flies out
    std::vector<D_Canvas*> m_cards;
    std::vector<LayoutPosition> m_slots;  // places of the cards in the layout: two rows of five
    LayoutPosition m_boxHome, m_continueAt, m_exitAt;
    Effects m_effects;
};
