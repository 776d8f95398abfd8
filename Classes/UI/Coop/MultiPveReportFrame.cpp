#include "Classes/UI/Coop/MultiPveReportFrame.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/Coop/CoopLineup.h"
#include "Classes/Logic/Coop/CoopRoom.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t TextRound = 34925;

std::string card(int i) { return formatText("RewardCanvas.CanvasItem_%d", i + 1); }
// Path of the card that is shown in place of the six cards.
constexpr const char* SingleCard = "RewardCanvas.CanvasItem_7";
constexpr int Columns = 3;  // columns of cards, in two rows

const std::vector<CoopReward>& rewards() { return CoopBattle::Instance()->rewards(); }
bool isGoldenChest() { return rewards().size() > 1; }
const CoopRoom::Teammate& teammate() { return coopRoom->teammate; }

Goods goodsOf(const CoopReward& reward) {
    return {.type = reward.kind, .id = reward.id, .amount = reward.amount};
}

// Turns a card over from one side to the other.
void turnOver(D_Control* from, D_Control* to) {
    constexpr float half = 0.25f;
    const auto shown = [](D_Control* side, bool visible) {
        return Call::create(bind(side, [=] { side->setVisible(visible); }));
    };
    from->setVisible(true);
    to->setVisible(false);
    from->run(Sequence::create({TurnFlip::create(half, 0, 90), shown(from, false)}));
    to->run(Sequence::create({Delay::create(half), shown(to, true), TurnFlip::create(half, 270, 360)}));
}

}  // namespace

void MultiPveReportFrame::_initUI() {
    BaseFrame::_initUI();
    static_assert(Cards == CoopCards);
    for (int i = 0; i < Cards; ++i) {
        onClick(card(i), [this, i] { choose(i); });
        m_places[size_t(i)] = get(card(i));
    }
    onClick("ExitBtn", [this] { leave(); });
    m_exit = get("ExitBtn");
    onClick("ImgAddFriend", [this] {
        playerFriends->Addfriend(Befriend, teammate().userId);
        enable("ImgAddFriend", false);
    });
}

void MultiPveReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ExitBtn.Label", Texts::Leave);
}

void MultiPveReportFrame::_initData() {
    m_card = NoCard;
    m_turned = 0;
    m_prizeLock.release();
    m_roomLock.release();
    m_covered = {};
    for (int i = 0; i < Cards; ++i) {
        get(card(i))->stopActions();
        get(card(i))->setPosition(m_places[size_t(i)]);
    }
    get("ExitBtn")->setPositionY(m_exit.at().y);
    show(SingleCard, false);
}

void MultiPveReportFrame::ShowResult() {
    if (IsShow()) return;
    Show();
    BattleCourse::hideForReport(layout()->GetRoot());
    const bool won = CoopBattle::Instance()->isWon();
    if (won) BattleGround::celebrate(won);
    for (const char* round : {"LabelLevel", "LostPane.LabelRound"})
        setText(round, formatText(GetTextInfo(TextRound), CoopBattle::Instance()->round()));
    setText("LabelFriendName", teammate().name);
    show("ImgAddFriend", teammate().userId && !playerFriends->GetFriendChatUserInfo(teammate().userId));
    enable("ImgAddFriend");
    for (const char* part : {"LabelLevel", "BoxCanvas"}) show(part, won);
    for (const char* part : {"LostPane", "Lost", "ExitBtn"}) show(part, !won);
    show("RewardCanvas", false);
    m_effects.stop();
    if (!won) {
        auto* head = get<D_Canvas>("Lost");
        BattleFinale::gather(head, get<D_Canvas>("LostPane"), {get("ExitBtn")});
        return BattleFinale::show(m_effects, head, {.light = BattleFinale::PointsLight});
    }
    MultiBattleFrame::Instance()->addChest();
    setPicture("BoxCanvas.ImgBox", isGoldenChest() ? "ui/res/domain/box3.png" : "ui/res/domain/box1.png");
    constexpr int chestOpens = 196;
    const int playing = m_effects.add(chestOpens, get("EffectCanvas"), [this](int) { openChest(); });
    if (playing < 0) openChest();
}

void MultiPveReportFrame::openChest() {
    show("BoxCanvas", false);
    show("RewardCanvas");
    for (int i = 0; i < Cards; ++i) show(card(i), isGoldenChest());
    if (isGoldenChest()) return deal();
    constexpr float falls = 0.08f;  // seconds
    show("ExitBtn");
    auto* single = get<D_Canvas>(SingleCard);
    single->setVisible(!rewards().empty());
    if (rewards().empty()) return;
    showReward(single, goodsOf(rewards()[0]), this);
    const Point home = single->getPosition();
    single->setPosition({home.x, home.y + float(single->Height()) / 3});
    single->run(MoveTo::create(falls, home));
}

// Shows how the cards come out of the chest, are covered, and shuffled.
void MultiPveReportFrame::deal() {
    constexpr float bursts = 0.1f, lands = 0.2f, seen = 1.5f, covers = 1.2f, shuffles = 0.5f;  // seconds
    const Point middle = m_places[Columns / 2];  // the position of the middle card in the upper row
    for (int i = 0; i < Cards; ++i) {
        auto* canvas = get<D_Canvas>(card(i));
        const Point home = m_places[size_t(i)];
        // The card's width and height, as a step away from the middle of all cards.
        const float x = onwards(float(i % Columns - Columns / 2) * float(canvas->Width()));
        const float y = (i < Columns ? 1 : -1) * float(canvas->Height());
        const Point within{home.x - x / 8, home.y - y / 8}, beyond{home.x + x / 3, home.y + y / 3};
        // If there are fewer prizes than cards, the last prize is on all cards that are left.
        showFace(i, rewards()[std::min(size_t(i), rewards().size() - 1)]);
        canvas->SetTouchEnable(false);
        canvas->setPosition(within);
        canvas->run(Sequence::create({MoveTo::create(bursts, beyond), MoveTo::create(lands, home),
                                      Delay::create(seen), Call::create(bind(this, [this, i] { cover(i); })),
                                      Delay::create(covers), MoveTo::create(shuffles, middle),
                                      Delay::create(shuffles), MoveTo::create(shuffles, home),
                                      Call::create(bind(this, [this, i, canvas] {
                                          canvas->SetTouchEnable(true);
                                          if (i == Cards - 1) showPrices();
                                      }))}));
    }
}

void MultiPveReportFrame::showFace(int i, const CoopReward& reward) {
    auto* canvas = get<D_Canvas>(card(i));
    m_covered[size_t(i)] = false;
    canvas->Show("Cover", false);
    canvas->Show("CanvasCoin", false);
    canvas->Show("Face");
    canvas->SetPicture("Face.bg", reward.rarity == CoopReward::Rare ? "ui/res/mpve/reward_orange.png"
                                                                    : "ui/res/mpve/reward_green.png");
    showReward(canvas->Find<D_Canvas>("Face.Item"), goodsOf(reward), this);
}

void MultiPveReportFrame::cover(int i) {
    m_covered[size_t(i)] = true;
    turnOver(get(card(i) + ".Face"), get(card(i) + ".Cover"));
}

// Shows the price of the next card on each one that is still covered.
void MultiPveReportFrame::showPrices() {
    const int price = teamTables().GetMultiPveReportCardConsume(m_turned);
    for (int i = 0; i < Cards; ++i) {
        auto* canvas = get<D_Canvas>(card(i));
        canvas->Show("CanvasCoin", m_covered[size_t(i)]);
        canvas->SetText("CanvasCoin.LabelCoin", std::to_string(price));
        canvas->SetText("CanvasCoin.LabelFree", Texts::Free);
        for (const char* part : {"Img", "LabelCoin"})
            canvas->Show(std::string("CanvasCoin.") + part, price > 0);
        canvas->Show("CanvasCoin.LabelFree", price <= 0);
    }
    show("ExitBtn");
}

void MultiPveReportFrame::choose(int i) {
    if (m_prizeLock.isTaken() || !m_covered[size_t(i)]) return;
    m_card = i;
    const int price = teamTables().GetMultiPveReportCardConsume(m_turned);
    if (price <= 0) return DoGetCard();
    // The player has to have more sparks than the card costs.
    if (GetMainPlayer()->GetCredit() <= price) return say(Texts::NeedSparks);
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PayMultiPveCard, {}, this);
}

void MultiPveReportFrame::DoGetCard() {
    if (m_card != NoCard) m_prizeLock.ask(MultiPve_RequestReward);
}

// Turns the chosen card. If the prize is unknown, no card turns, and the player can choose again.
void MultiPveReportFrame::ShowCard(int reward) {
    if (!m_prizeLock.answered() || m_card == NoCard) return;
    if (reward < 0 || size_t(reward) >= rewards().size()) return;
    showFace(m_card, rewards()[size_t(reward)]);
    turnOver(get(card(m_card) + ".Cover"), get(card(m_card) + ".Face"));
    ++m_turned;
    showPrices();
}

// --- Playing again, or leaving

void MultiPveReportFrame::leave() {
    if (m_roomLock.isTaken()) return;
    // The room is requested only once: if there is no answer, the next tap leads back to the mode.
    const int32_t room = std::exchange(coopRoom->id, 0);
    if (!room || coopRoom->isMatched) return backToMode();
    m_roomLock.take();
    const bool isAlone = teammate().state == CoopRoom::Teammate::Gone;
    MultiPve_RequsetRoomRestart(room, CoopLineup::team(), isAlone ? 0 : teammate().userId);
}

void MultiPveReportFrame::backToMode() {
    *coopRoom = {};
    Close();
    GameStateMgr::Instance()->PopGameState(StateCoopRoom);
    MultiBattleFrame::Instance()->Show(MultiBattleFrame::FromElsewhere);
}

void MultiPveReportFrame::ResRestartRoom(const MSG_RESP_MPVE_ROOM& m) {
    m_roomLock.release();
    const bool isAlone = m.result == m.WithoutPartner;
    const bool opens = m.result == m.Opened || isAlone;
    if (!IsShow()) {  // the player has left meanwhile
        if (opens) MultiPve_RequestRoomBattleExit();
        return;
    }
    if (!opens) {
        say(coopRefusal(MSG_RESP_MPVE_ROOM::Result(m.result)));
        return backToMode();
    }
    coopRoom->enter(m.room, m.leads == 1);
    if (isAlone)
        coopRoom->teammate = {};
    else
        coopRoom->teammate.state = CoopRoom::Teammate::Away;  // until the server sends that he has returned
    Close();
    GameStateMgr::Instance()->PopGameState(StateCoopRoom);
    InviteMultiPveFrame::Instance()->ReinviteShow(MultiBattleFrame::Instance());
}

void MultiPveReportFrame::Close(bool animated) {
    m_effects.stop();
    BaseFrame::Close(animated);
}
