#include "Classes/UI/Activity/SlotMachineFrame.h"

#include <algorithm>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"
#include "Classes/UI/Activity/BuyCoinsFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/MapCovers.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/LastTap.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

using Info = SlotMachine::Info;
constexpr int IdleEffect = 151, PullEffect = 149, BoxEffects[] = {155, 156}, ReelEffect = 159;
constexpr int FirstPrizeEffects[] = {147, 152}, PrizeEffects[] = {148, 153}, WonEffects[] = {158, 157},
              JackpotEffect = 162;
constexpr int PullSound = 1055, WonSound = 1056;
const std::string Main = "MainCanvas.";

enum : uint32_t {
    TextSlots = 40021,
    TextOpen = 40081,
    TextOtherwise = 121000,
    TextBuy = 121001,
    TextEnoughCoins = 121009,
    TextTitle = 993759
};

SlotMachine& machine() { return SlotMachine::Instance(); }
Goods goodsOf(ItemInfo item) { return {RewardItem, item.id, item.count}; }

template <size_t N>
std::vector<Goods> listOf(const ItemInfo (&items)[N], int count) {
    std::vector<Goods> goods;
    for (ItemInfo item : Message::entries(items, count)) goods.push_back(goodsOf(item));
    return goods;
}

std::string pictureOf(const Info& info, uint8_t symbol) {
    const auto symbols = Message::entries(info.symbols, info.symbolCount);
    const auto found = std::ranges::find(symbols, symbol, &Info::Symbol::symbol);
    return formatText("ui/res/SlotMachine/gem_%d.png", found == symbols.end() ? 0 : found->picture);
}

std::string reelPath(int reel) { return formatText("%sGemCanvas.gem_%d", Main, reel + 1); }

constexpr int NoPrize = -1;
// The index of the last prize for these symbols; `NoPrize`: there is none.
int prizeFor(const Info& info, const uint8_t (&symbols)[3]) {
    const auto prizes = Message::entries(info.prizes, info.prizeCount);
    for (int i = int(prizes.size()) - 1; i >= 0; --i)
        if (std::ranges::equal(prizes[size_t(i)].symbols, symbols)) return i;
    return NoPrize;
}

// Whether the player has dragged the lever down, and not to a side.
bool isPulledDown(const D_Control& lever) {
    const Touch* finger = lever.lastFinger();
    if (!finger || finger->hasOnlyRolled()) return false;
    const Point way = finger->getLocation() - finger->getStartLocation();
    return -way.y > std::abs(way.x);
}

}  // namespace

void SlotMachineFrame::_initUI() {
    FormBase::_initUI();
    find(m_prizes, "LeftCanvas.RewardListBox");
    onClick("BackBtn", [this] {
        Close();
        Screens::show("ActivityExFrame");
    });
    onClick("HelpBtn", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpSlotMachine); });
    onClick(Main + "GoBtn", [this] { pull(); });
    // The lever can be tapped or dragged down. A drag leaves the control, so that it doesn't count as a tap.
    get(Main + "GoBtn")->AppendEvent(EvtReleasedOutside, bind(this, [this](D_Control* lever) {
                                         if (isPulledDown(*lever) &&
                                             !LastTap::hurriesSince(lever->shownSince()))
                                             pull();
                                     }));
    onClick(Main + "BuyBtn", [this] {
        const Info* info = machine().GetSlotMachineInfo();
        if (!info) return;
        if (info->coins < SlotMachine::MostCoins)
            DoShowBuyCoinsFrame();
        else
            say(TextEnoughCoins);
    });
    onClick(Main + "BottomCanvas.BagImg", [this] { boxClick(); });
}

void SlotMachineFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText(Main + "FreeLabel", Texts::Free);
    setText(Main + "BuyBtn.Label", TextBuy);
    setText(Main + "TipLabel", Texts::ComesByMail);
}

void SlotMachineFrame::_initData() {
    constexpr float seconds = 1.2f, height = 10;
    FormBase::_initData();
    RequestSlotMachineInfo();
    Reflash();
    D_Control* lever = get(Main + "GoBtn.Img");
    lever->stopActions();
    auto* rise = MoveBy::create(seconds, {0, uiScaled(height)});
    lever->run(RepeatForever::create(Sequence::create(rise, rise->reverse())));
    show(Main + "AddLabel", false);
}

void SlotMachineFrame::Close(bool animated) {
    m_glow.stop();
    m_shine.stop();
    m_flights.stop();
    if (layout()) showReels();
    FormBase::Close(animated);
}

void SlotMachineFrame::Reflash() {
    if (!IsShow()) return;
    updateUI();
    showPrizes();
}

void SlotMachineFrame::updateUI() {
    const Info* info = machine().GetSlotMachineInfo();
    const bool isOpen = info && info->isOpen;
    m_glow.stop();
    m_shine.stop();
    m_flights.stop();
    showReels();
    get(Main + "GoBtn")->SetTouchEnable(info);
    enable(Main + "BuyBtn", isOpen);
    show("LeftCanvas.TipLabel", !isOpen);
    setText("LeftCanvas.TipLabel", info ? GetTextInfo(Texts::ClosedNow) : "…");  // no answer yet
    m_prizes->setVisible(isOpen);
    show(Main + "ThemeImg", info && info->theme);
    show(Main + "NumCanvas", info);
    show(Main + "FreeLabel", isOpen && info->freePulls);
    show(Main + "BottomCanvas", info);
    show(Main + "TimeCanvas", info);
    if (!info) return;
    if (info->theme)
        setPicture(Main + "ThemeImg", formatText("ui/res/SlotMachine/theme_%d.png", info->theme));
    setText(Main + "NumCanvas.Num", std::to_string(info->coins));
    m_glow.add(IdleEffect, get(Main + "GoBtn"));
    showBox(*info);
    showTime();
}

// Shows the box, and how many pulls are still needed for it.
void SlotMachineFrame::showBox(const Info& info) {
    const bool counts = info.isOpen && info.pullsPerBox;
    const int pulls = counts ? int(info.pulls % info.pullsPerBox) : 0;
    show(Main + "BottomCanvas.Label", counts);
    setText(Main + "BottomCanvas.Label", formatText("%d/%d", pulls, info.pullsPerBox));
    auto* bar = get<D_Progress>(Main + "BottomCanvas.PointPro");
    bar->SetMaximum(std::max<int>(info.pullsPerBox, 1));
    bar->SetContentValue(pulls);
    auto* box = get<D_Image>(Main + "BottomCanvas.BagImg");
    box->SetTouchEnable(info.isOpen);
    box->SetGray(!info.isOpen);
    if (info.isOpen && info.readyBox)
        for (int effect : BoxEffects) m_glow.add(effect, box);
}

void SlotMachineFrame::showTime() {
    const Info* info = machine().GetSlotMachineInfo();
    if (!info) return;
    setText(Main + "TimeCanvas.Txt", info->isOpen ? TextOpen : Texts::ClosedNow);
    show(Main + "TimeCanvas.Label", info->isOpen);
    setText(Main + "TimeCanvas.Label", activityTime(info->seconds));
}

void SlotMachineFrame::Update(double seconds) {
    const bool hasShut = machine().update(seconds);
    if (!IsShow()) return;
    if (hasShut)
        Reflash();
    else
        showTime();
}

// The last row is for pulls that win none of the prizes.
void SlotMachineFrame::showPrizes() {
    const Info* info = machine().GetSlotMachineInfo();
    if (!info || !info->isOpen) return;
    const auto prizes = Message::entries(info->prizes, info->prizeCount);
    buildInPlace(m_prizes, int(prizes.size()) + 1);
    for (int i = 0; i < m_prizes->Count(); ++i) {
        auto* row = m_prizes->Data(i)->Find<D_Canvas>("ItemCanvs");
        const bool isPrize = size_t(i) < prizes.size();
        row->Show("Best", i == 0 && isPrize);
        row->Show("GemCanvs", isPrize);
        row->Show("Reward", isPrize);
        row->Show("NonCanvs", !isPrize);
        row->SetText("NonCanvs.Label", TextOtherwise);
        if (!isPrize) {
            D_Control* others = row->Find("NonCanvs");
            others->RemoveAllEvent();
            onTap(others, this, [this] { listOthers(); });
            continue;
        }
        const Info::Prize& prize = prizes[size_t(i)];
        for (int reel = 0; reel < Reels; ++reel)
            row->SetPicture(formatText("GemCanvs.Img_%d", reel + 1), pictureOf(*info, prize.symbols[reel]));
        showReward(row->Find<D_Canvas>("Reward"), goodsOf(prize.item), this);
    }
}

void SlotMachineFrame::listOthers() {
    const Info* info = machine().GetSlotMachineInfo();
    if (!info) return;
    SetPopFrame(ItemInfoPopFrame::Instance());
    ItemInfoPopFrame::Instance()->Show(listOf(info->others, info->otherCount), ItemInfoOneOf);
}

// --- The box

void SlotMachineFrame::boxClick() {
    const Info* info = machine().GetSlotMachineInfo();
    if (!info) return;
    if (!info->readyBox) {
        SetPopFrame(ItemInfoPopFrame::Instance());
        return ItemInfoPopFrame::Instance()->Show(listOf(info->box, info->boxCount), ItemInfoOneOf);
    }
    const auto box = Message::entries(info->box, info->boxCount);
    const std::vector<ItemInfo> items(box.begin(), box.end());
    if (!CItemMgr::Instance()->CheckBunchItemsIsFull(items, this)) RequestSlotMachineReward(info->readyBox);
}

void SlotMachineFrame::RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& answer) {
    Reflash();
    if (answer.result != answer.Opened) return;
    if (IsShow() && GetPopFrame()) GetPopFrame()->Close();
    GetRewardFrame::Instance()->Show({.rewards = {goodsOf(answer.reward)}});
}

// --- Pulling

void SlotMachineFrame::pull() {
    const Info* info = machine().GetSlotMachineInfo();
    if (!info) return;
    if (!info->isOpen) return say(Texts::FogTooThick);
    const bool paid = !info->freePulls;
    if (!paid) {
        // For paid pulls, only the server checks whether the mailbox is full.
        if (playerMail->ChecktGoodsEmailCount()) RequestSlotMachinePull(paid);
    } else if (info->coins) {
        RequestSlotMachinePull(paid);
    } else {
        AlertFrame::Instance()->Show(AlertNoReelTokens, {}, this);
    }
}

void SlotMachineFrame::RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& answer, int gained) {
    if (answer.result == MSG_RESP_SLOTMACHINE_PULL::MailFull) Mail::openFullMail();
    const Info* info = machine().GetSlotMachineInfo();
    if (!IsShow() || !info) return;
    Reflash();
    if (answer.result != answer.Pulled) return;
    for (int reel = 0; reel < Reels; ++reel) m_drawn[size_t(reel)] = pictureOf(*info, answer.symbols[reel]);
    showPulls(gained);
    if (!info->prizeCount) return showReels();

    const int prize = prizeFor(*info, answer.symbols);
    D_Canvas* row = rowOf(prize);
    if (!row) return showReels();
    const bool isInView = MapCovers::placeOf(*m_prizes).contains(middleOf(row));
    if (!isInView) scrollTo(m_prizes, m_prizes->GetItemPos(row), true);  // while the reels roll
    for (int effect : prize == 0 ? FirstPrizeEffects : PrizeEffects) m_shine.add(effect, row);
    AudioManager::Instance()->PlayEffect(PullSound);
    if (prize != NoPrize) AudioManager::Instance()->PlayEffect(WonSound);
    rollReels();
    get(Main + "GoBtn")->SetTouchEnable(false);  // until the reels stop
    const int effect =
        m_shine.add(PullEffect, get(Main + "GoBtn"), [=, this](int) { stopReels(answer, prize); });
    if (effect < 0) stopReels(answer, prize);  // no effect plays, so the reels stop at once
}

void SlotMachineFrame::showPulls(int gained) {
    constexpr float seconds = 1, above = 60, height = 30;
    auto* label = get<D_Label>(Main + "AddLabel");
    label->stopActions();
    label->StopFadeOut();
    label->setVisible(gained > 0);
    if (gained < 1) return;
    label->setOpacity(255);
    label->SetText(formatText("+%d", gained));
    label->setPosition(get(Main + "BottomCanvas")->getPosition() + Point{0, uiScaled(above)});
    label->FadeOut(seconds);
    label->run(Sequence::create(MoveBy::create(seconds, {0, uiScaled(height)}),
                                Call::create(bind(label, [label](Node*) { label->setVisible(false); }))));
}

// Shows one symbol after the other on each reel.
void SlotMachineFrame::rollReels() {
    constexpr float secondsEach = 0.05f;
    const Info* info = machine().GetSlotMachineInfo();
    const size_t symbols = Message::entries(info->symbols, info->symbolCount).size();
    if (!symbols) return;
    for (int reel = 0; reel < Reels; ++reel) {
        auto* picture = get<D_Image>(reelPath(reel));
        const auto turn = [=, at = size_t(reel)](Node*) mutable {
            const Info* now = machine().GetSlotMachineInfo();
            if (now) picture->SetImage(pictureOf(*now, now->symbols[++at % symbols].symbol));
        };
        picture->run(RepeatForever::create(
            Sequence::create(Delay::create(secondsEach), Call::create(bind(picture, turn)))));
    }
}

void SlotMachineFrame::showReels() {
    for (int reel = 0; reel < Reels; ++reel) {
        auto* picture = get<D_Image>(reelPath(reel));
        picture->stopActions();
        if (!m_drawn[size_t(reel)].empty()) picture->SetImage(m_drawn[size_t(reel)]);
    }
}

void SlotMachineFrame::stopReels(const MSG_RESP_SLOTMACHINE_PULL& answer, int prize) {
    if (!IsShow()) return;
    showReels();
    D_Control* lever = get(Main + "GoBtn");
    lever->SetTouchEnable(true);
    lever->markAsNew();
    for (int reel = 0; reel < Reels; ++reel) m_shine.add(ReelEffect, get(reelPath(reel)));
    if (prize == 0) m_shine.add(JackpotEffect, get(Main + "GemCanvas"));
    if (prize > 0)
        for (int effect : WonEffects) m_shine.add(effect, get(Main + "GemCanvas"));
    if (D_Canvas* row = rowOf(prize)) {
        const char* cell = prize == NoPrize ? "ItemCanvs.NonCanvs.Item" : "ItemCanvs.Reward";
        m_flights.start(this, {{row->Find(cell), {RewardItem, answer.item, 1}}});
    }
}

D_Canvas* SlotMachineFrame::rowOf(int prize) const {
    const int row = prize == NoPrize ? m_prizes->Count() - 1 : prize;
    return row >= 0 && row < m_prizes->Count() ? m_prizes->Data(row) : nullptr;
}

// --- Coins

void SlotMachineFrame::DoShowBuyCoinsFrame() {
    if (GetPopFrame() && GetPopFrame()->IsShow()) return;
    SetPopFrame(BuyCoinsFrame::Instance());
    BuyCoinsFrame::Instance()->Show();
}

void SlotMachineFrame::RespSlotMachineBuyCoins() { Reflash(); }

void InstallSlotMachine() {
    SlotMachine::changed.listen([] { SlotMachineFrame::Instance()->Reflash(); });
    SlotMachine::coinsBought.listen([] { SlotMachineFrame::Instance()->RespSlotMachineBuyCoins(); });
    SlotMachine::pulled.listen([](const MSG_RESP_SLOTMACHINE_PULL& answer, int pulls) {
        SlotMachineFrame::Instance()->RespSlotMachinePull(answer, pulls);
    });
    SlotMachine::boxOpened.listen([](const MSG_RESP_SLOTMACHINE_REWARD& answer) {
        SlotMachineFrame::Instance()->RespSlotMachineReward(answer);
    });
    Screens::add("SlotMachineFrame", [] { return SlotMachineFrame::Instance(); });
    Screens::add("BuyCoinsFrame", [] { return BuyCoinsFrame::Instance(); });
    ActivityExFrame::lead(SlotsTab, {.name = TextSlots, .screen = "SlotMachineFrame"});
    Messages::on<MSG_RESP_SLOTMACHINE_INFO>([](auto& m) { machine().Server_RespSlotMachineInfo(m); });
    Messages::on<MSG_RESP_SLOTMACHINE_BUYCOINS>([](auto& m) { machine().Server_RespSlotMachineBuyCoins(m); });
    Messages::on<MSG_RESP_SLOTMACHINE_PULL>([](auto& m) { machine().Server_RespSlotMachinePull(m); });
    Messages::on<MSG_RESP_SLOTMACHINE_REWARD>([](auto& m) { machine().Server_RespSlotMachineReward(m); });
    PlayerHub::onRefreshUI([](float seconds) { SlotMachineFrame::Instance()->Update(seconds); });
    PaidAction buyCoins;
    buyCoins.run = [](uint16_t coins) {
        SlotMachineFrame::Instance()->ShowFrame();
        RequestSlotMachineBuyCoins(coins);
        return true;
    };
    // If the player doesn't pay, he can choose another number of coins.
    buyCoins.back = [](const PaidArgs&) {
        SlotMachineFrame::Instance()->ShowFrame();
        BuyCoinsFrame::Instance()->ShowFrame();
    };
    PaidActions::on(PaySlotCoins, buyCoins);
    Alerts::ok(AlertNoReelTokens, [](const AlertArgs&) {
        SlotMachineFrame::Instance()->ShowFrame();
        SlotMachineFrame::Instance()->DoShowBuyCoinsFrame();
    });
}
