// The report of a battle of two players. If there are prizes, they are in a chest: a single one, or six on
// cards, of which the player turns one for free and others for sparks.
#pragma once

#include <array>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"

struct CoopReward;
struct MSG_RESP_MPVE_ROOM;

class MultiPveReportFrame : public BaseFrame {
public:
    MultiPveReportFrame() : BaseFrame("MultiPveBattleReport.xml") {}
    static MultiPveReportFrame* Instance() { return single<MultiPveReportFrame>(); }

    // Opens the report of the last battle.
    void ShowResult();
    // Requests the prize of the card that the player has chosen, and paid for if it isn't free.
    void DoGetCard();
    // Called with the server's answer: turns the chosen card. `reward` is an index in `CoopBattle::rewards`.
    void ShowCard(int reward);
    // Called with the server's answer when the player returns to his room.
    void ResRestartRoom(const MSG_RESP_MPVE_ROOM& message);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Cards = 6, NoCard = -1;  // cards are numbered from 0
    void openChest();                             // shows the single prize, or deals the cards
    void deal();                                  // shows what is on the cards, then covers and shuffles them
    void showFace(int card, const CoopReward& reward);
    void cover(int card);
    void showPrices();
    void choose(int card);
    void leave();       // returns to the room if it opens again, else as `backToMode`
    void backToMode();  // returns to the window of battles of two players

    Effects m_effects;
    int m_card = NoCard;  // the chosen card
    int m_turned = 0;     // how many cards the player has turned; the price of the next one depends on it
    RequestLock m_prizeLock{nullptr, RequestLock::Pays};  // taken while a card's prize is requested
    RequestLock m_roomLock;                               // taken while the player returns to his room
    std::array<bool, Cards> m_covered{};                  // whether a card shows its back
    // The positions of the cards and the exit button in the layout. Both move during the report.
    std::array<LayoutPosition, Cards> m_places;
    LayoutPosition m_exit;
};
