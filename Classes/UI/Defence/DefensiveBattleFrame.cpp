#include "Classes/UI/Defence/DefensiveBattleFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Defence/NightRewards.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int RewardCells = 5, NightsARow = 5;
enum : uint32_t {
    TextBestTitle = 31641,
    TextTimesTitle = 31642,
    TextBestTop = 31643,
    TextTimesTop = 31644,
    TextStart = 34171,
    TextTip = 34172,
    TextDefence = 34476,
    TextBrings = 36544
};

const std::string Page1 = "CanvsMain.CanvasPage_1.", Page2 = "CanvsMain.CanvasPage_2.";

std::string timeOf(uint32_t milliseconds) {
    const uint32_t seconds = milliseconds / 1000;
    return formatText("%02d:%02d.%01d", seconds / 60, seconds % 60, milliseconds % 1000 / 100);
}

// The name of a night, such as "2-3"; empty if it belongs to no level.
std::string nameOf(int night) {
    const T_DefensiveBattleInfo* level = defenceTables().GetDefensiveBattleInfoByBattleID(uint16_t(night));
    return level ? formatText("%s-%d", level->LevelName, night - level->BeginID + 1) : "";
}

// The looks of a level or a night. Only open ones can be tapped.
enum Look { Closed, Open, Chosen };
Look lookOf(bool isOpen, bool isChosen) {
    if (isChosen) return Chosen;
    return isOpen ? Open : Closed;
}
void showItem(D_Canvas* item, Look look, const std::string& name) {
    constexpr const char* looks[] = {"CloseBattleCanvas", "OpenBattleCanvas", "SelectBattleCanvas"};
    static_assert(std::size(looks) == Chosen + 1);
    for (int i = 0; i < int(std::size(looks)); ++i) {
        item->Show(looks[i], i == look);
        item->SetText(std::string(looks[i]) + ".LabelName", name);
    }
    item->SetTouchEnable(look == Open);
}

}  // namespace

// --- The window

void DefensiveBattleFrame::Show() {
    City::foldMenus();
    FormBase::Show();
}

void DefensiveBattleFrame::ShowFrame() {
    if (IsShow()) return;
    GameFrame::Instance()->ShowFrame();
    FormBase::ShowFrame();
    if (IsShow()) _initData();
}

void DefensiveBattleFrame::_initUI() {
    FormBase::_initUI();
    find(m_levelList, Page1 + "ListBoxEntrance");
    find(m_bestList, Page1 + "ListBoxRank");
    find(m_nightList, Page2 + "ListBoxBattle");
    find(m_fastestList, Page2 + "LeftFrame.ListBoxTimeRank");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvsMain.CanvasPage_1", "CanvsMain.CanvasPage_2"});
    m_tabs.onChoose([this](int tab) { _setFrameTab(tab); });
    m_attempts.attach(this, Page1 + "CountCanvs", DefenceTicket);
    m_menu.attach(this, Page1 + "CanvasMenu", Page1 + "MenuShade", EntranceDefence, [this] { Close(); });
    onClick("HelpCanvas", [this] { EventHelpFrame::Instance()->Show(this, EventHelpDefence); });
    for (const char* start : {"ButtonStart", "SmallStart"}) onClick(Page1 + start, [this] { _startFight(); });
    onClick(Page1 + "CanvasClean", [this] { _startClean(); });
}

void DefensiveBattleFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(Levels, TextDefence);
    m_tabs.setText(Times, Texts::Ranking);
    for (const char* start : {"ButtonStart.Label", "SmallStart.Label"}) setText(Page1 + start, TextStart);
    setText(Page1 + "CanvasClean.Label", Texts::Sweep);
    setText(Page1 + "LabelDone", Texts::NightsHeld);
    setText(Page1 + "GetTitleLabel", TextBrings);
    setText(Page1 + "LabelTip", TextTip);
    setText(Page1 + "CanvsRank.LabelTitle", TextBestTitle);
    setText(Page1 + "CanvsRank.LabelTopN", TextBestTop);
    setText(Page2 + "LeftFrame.LabelTitle", TextTimesTitle);
    setText(Page2 + "LeftFrame.LabelTopN", TextTimesTop);
}

void DefensiveBattleFrame::_initData() {
    FormBase::_initData();
    setTouchable(true);
    const int64_t user = player().GetUserId();
    const bool isSamePlayer = std::exchange(m_user, user) == user;
    if (!isSamePlayer) m_lock.release();  // the request was another player's
    // The best night, written as in the ranking beside this text.
    const std::string best = playerDefence->highestWon ? nameOf(playerDefence->highestWon) : "0";
    setText(Page1 + "LabelDoneNum", best);
    show(Page1 + "LabelDone", !best.empty());
    UpdateBattleCount();
    const bool staysChosen = isSamePlayer && playerDefence->isOpen(m_firstNight);
    _setSelectBattleId(staysChosen ? m_firstNight : Defence::firstNightOf(playerDefence->cleared() + 1));
    reveal(m_firstNight);
    _setFrameTab(Levels);
}

void DefensiveBattleFrame::_setFrameTab(int tab) {
    m_tabs.select(tab);
    m_menu.hide();
    constexpr uint16_t allNights = 0;
    if (tab == Levels) return RequestInstanceRank(MSG_RESP_INSTANCE_RANK::Best, allNights);
    refreshNights();
    RequestInstanceRank(MSG_RESP_INSTANCE_RANK::Fastest, uint16_t(m_timedNight));
}

// --- The levels

void DefensiveBattleFrame::_setSelectBattleId(int night) {
    const int last = Defence::lastNight();
    if (night > last) night = Defence::firstNightOf(last);  // all levels are won: chooses the last one
    m_firstNight = std::min<int>(night, Defence::LastOpen);
    _refreshCanvasStart();
    _refreshCanvasReward();
    refreshLevels();
}

void DefensiveBattleFrame::refreshLevels() {
    std::vector<uint16_t> levels;
    defenceTables().GetBattleLevelVec(levels);
    buildInPlace(m_levelList, int(levels.size()));
    for (int i = 0; i < m_levelList->Count(); ++i) {
        const T_DefensiveBattleInfo* level = defenceTables().GetDefensiveBattleInfoByLevel(levels[size_t(i)]);
        auto* item = m_levelList->Data(i)->Find<D_Canvas>("CanvasItem");
        const int night = level->BeginID;
        item->setTag(night);
        item->RemoveAllEvent();
        onTap(item, this, [this, night] { _setSelectBattleId(night); });
        const bool exists = night <= Defence::LastOpen;
        const bool isOpen = exists && night <= playerDefence->cleared() + 1;
        showItem(item, lookOf(isOpen, night == m_firstNight), level->LevelName);
        item->Show("NotOpen", !exists);
        item->SetText("NotOpen", Texts::MoreToCome);
        item->Show("LockImg", exists && !isOpen);
    }
}

void DefensiveBattleFrame::reveal(int night) {
    for (int i = 0; i < m_levelList->Count(); ++i)
        if (m_levelList->Data(i)->Find("CanvasItem")->getTag() == night) scrollTo(m_levelList, i);
}

void DefensiveBattleFrame::_refreshCanvasStart() {
    const bool canSweep = playerDefence->isPassed(m_firstNight);
    show(Page1 + "ButtonStart", !canSweep);
    for (const char* button : {"SmallStart", "CanvasClean"}) show(Page1 + button, canSweep);
    for (const char* button : {"ButtonStart", "SmallStart", "CanvasClean"})
        enable(Page1 + button, m_attempts.canEnter());
}

void DefensiveBattleFrame::_refreshCanvasReward() {
    const std::vector<Goods>& rewards = Defence::rewards(uint16_t(m_firstNight));
    for (int i = 0; i < RewardCells; ++i) {
        auto* cell = get<D_Canvas>(Page1 + formatText("ItemCanvas%d", i));
        cell->setVisible(size_t(i) < rewards.size());
        if (!cell->isVisible()) continue;
        showNightReward(cell, rewards[size_t(i)], this);
    }
}

// --- Attempts

void DefensiveBattleFrame::UpdateBattleCount() {
    SceneManager::GetInstance()->GetSelfScene()->UpdateDefensiveBattleTip();
    if (!layout()) return;
    const auto& limits = defenceTables().defensiveBattleLimits();
    m_attempts.show({.left = player().defensiveAttempts,
                     .most = limits.DungenNum,
                     .refill = limits.CD,
                     .seconds = playerDefence->nextAttempt});
    _refreshCanvasStart();
}

void DefensiveBattleFrame::Update() {
    if (IsShow()) UpdateBattleCount();
}

void DefensiveBattleFrame::UpdateAddTimeBtn() {
    if (!IsShow()) return;
    m_attempts.refresh();
    _refreshCanvasStart();
}

// --- Starting a battle or a sweep

bool DefensiveBattleFrame::mayBegin() const {
    return !isWaiting() && GameLogic::Instance()->GetState() == StateMainCity &&
           playerDefence->isOpen(m_firstNight);
}

void DefensiveBattleFrame::setTouchable(bool on) {
    if (!layout()) return;
    for (const std::string& control :
         {std::string("HelpCanvas"), std::string("CloseImg"), Page1 + "CountCanvs.AddImage"})
        get(control)->SetTouchEnable(on);
    m_bestList->SetEnabled(on);
}

void DefensiveBattleFrame::_startFight() {
    if (!mayBegin()) return;
    if (m_attempts.needsTicket()) return FunctionHelp::WantToDo(HelpUseItem, TicketAndStart, this);
    DoRequestInstanceStart();
}

void DefensiveBattleFrame::DoRequestInstanceStart() {
    m_lock.ask([this] { return playerDefence->AttackDefensiveBattle(uint16_t(m_firstNight)); });
}

void DefensiveBattleFrame::_startClean() {
    if (!mayBegin()) return;
    Close();
    CleanHeroSetting::Instance()->Show(SweepsDefence, m_firstNight);
}

void DefensiveBattleFrame::requestClean(uint16_t night) {
    if (!m_lock.take()) return;
    ClearDefensiveHeroAddExpMap();
    // Forgets the item that the last battle has brought, since a sweep counts as a new battle.
    playerFestivals->CleanFestivalBattleItemEvent();
    RequestInstanceClean(night, UserLocalData::Instance()->_checkHeroIds(LocalSweepHeroes));
}

// --- Rankings

void DefensiveBattleFrame::AppendRankItem(const MSG_RESP_INSTANCE_RANK& m) {
    if (!layout()) return;
    if (m.type == m.Best)
        showBest(m);
    else
        showFastest(m);
}

void DefensiveBattleFrame::showBest(const MSG_RESP_INSTANCE_RANK& m) {
    constexpr uint32_t tooSlow = 20 * 60'000;  // milliseconds: from 20 minutes on, the time isn't shown
    show(Page1 + "LabelLoading", false);
    if (!m.page) {
        m_bestList->RemoveAll();
        m_highestNight = m.count ? m.entries[0].value : 0;
        refreshNights();
    }
    int place = m.page * m.EntriesAPage;
    for (const auto& entry : Message::entries(m.entries, m.count)) {
        auto* row = m_bestList->Append(true)->Find<D_Canvas>("CanvasRankItem");
        const Person person{.userId = entry.userId, .name = text(entry.name)};
        row->SetText("LabelRankNum", placeText(++place));
        row->SetText("LabelName", person.name);
        row->SetText("LabelTime", entry.milliseconds < tooSlow ? timeOf(entry.milliseconds) : "");
        row->SetText("LabelRecordNum", nameOf(entry.value));
        row->RemoveAllEvent();
        onTap(row, this, [this, row, person] {
            if (person.userId > 0 && person.userId != player().GetUserId())
                m_menu.open(row, person, {PersonVisit});
        });
    }
    if (!m.page) m_bestList->AdjustViewAtIndex(0);
}

void DefensiveBattleFrame::refreshNights() {
    const int nights = Defence::lastNight();
    buildInPlace(m_nightList, (nights + NightsARow - 1) / NightsARow);
    for (int i = 0; i < m_nightList->Count() * NightsARow; ++i) {
        const int night = i + 1;
        auto* item = m_nightList->Data(i / NightsARow)
                         ->Find<D_Canvas>(formatText("CanvasItem_%d", i % NightsARow + 1));
        item->setVisible(night <= nights);
        item->Show("WonImg", night <= playerDefence->highestWon);
        item->RemoveAllEvent();
        onTap(item, this, [this, night] {
            m_timedNight = night;
            refreshNights();
            RequestInstanceRank(MSG_RESP_INSTANCE_RANK::Fastest, uint16_t(night));
        });
        showItem(item, lookOf(night <= m_highestNight, night == m_timedNight), nameOf(night));
    }
}

void DefensiveBattleFrame::showFastest(const MSG_RESP_INSTANCE_RANK& m) {
    m_fastestList->RemoveAll();
    show(Page2 + "LeftFrame.LabelLoading", false);
    const std::string name = nameOf(m.battle);
    if (name.empty()) return;
    setText(Page2 + "LeftFrame.RecordNum", name);
    int place = 0;
    for (const auto& entry : Message::entries(m.entries, m.count)) {
        D_Canvas* row = m_fastestList->Append(true);
        row->SetText("LabelRankNum", std::to_string(++place));
        row->SetText("LabelName", text(entry.name));
        row->SetText("LabelTime", timeOf(uint32_t(entry.value)));
    }
    m_fastestList->AdjustViewAtIndex(0);
}
