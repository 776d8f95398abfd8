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

    void ShowResult();
    void DoGetCard();           // requests the prize of the chosen card
    void ShowCard(int reward);  // turns that card; `reward` is an index in the list of prizes
    void ResRestartRoom(const MSG_RESP_MPVE_ROOM& message);  // the answer when the player wants to play again
    void Close(bool animated = false) override;
    bool fromRoom = false;  // the battle began in a room, which opens again after it

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Cards = 6, NoCard = -1;
    void openChest();
    void deal();
    void showCard(int card, const CoopReward& reward);
    void cover(int card);
    void showPrices();
    void choose(int card);
    void leave();
    void backToMode();

    Effects m_effects;
    int m_card = NoCard, m_turned = 0;  // the chosen card; how many are turned, on which the price depends
    RequestLock m_lock{nullptr, RequestLock::Pays};
    RequestLock m_restarts;
    std::array<bool, Cards> m_covered{};
    std::array<LayoutPosition, Cards> m_places;
    LayoutPosition m_exit;
};
