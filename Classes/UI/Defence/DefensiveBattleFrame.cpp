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

enum Look { Closed, Open, Chosen };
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
    find(m_levels, Page1 + "ListBoxEntrance");
    find(m_best, Page1 + "ListBoxRank");
    find(m_nights, Page2 + "ListBoxBattle");
    find(m_fastest, Page2 + "LeftFrame.ListBoxTimeRank");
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
    touchable(true);
    const int64_t user = GetMainPlayer()->GetUserId();
    const bool same = std::exchange(m_user, user) == user;
    if (!same) m_lock.release();  // the request was another player's
    const int next = playerDefence->cleared() / Defence::NightsALevel * Defence::NightsALevel + 1;
    // The best night, written as in the ranking beside this text.
    const std::string best = playerDefence->held ? nameOf(playerDefence->held) : "0";
    setText(Page1 + "LabelDoneNum", best);
    show(Page1 + "LabelDone", !best.empty());
    UpdateBattleCount();
    _setSelectBattleId(same && Defence::isOpen(m_night) ? m_night : next);
    reveal(m_night);
    _setFrameTab(Levels);
}

void DefensiveBattleFrame::_setFrameTab(int tab) {
    m_tabs.select(tab);
    m_menu.hide();
    if (tab == Levels) return RequestInstanceRank(MSG_RESP_INSTANCE_RANK::Best, 0);
    refreshTimes();
    RequestInstanceRank(MSG_RESP_INSTANCE_RANK::Fastest, uint16_t(m_timeNight));
}

// --- The levels

void DefensiveBattleFrame::_setSelectBattleId(int night) {
    const int last = Defence::lastNight();
    m_night = std::min<int>(night < last ? night : Defence::firstNightOf(last), Defence::LastOpen);
    _refreshCanvasStart();
    _refreshCanvasReward();
    refreshLevels();
}

void DefensiveBattleFrame::refreshLevels() {
    std::vector<uint16_t> levels;
    defenceTables().GetBattleLevelVec(levels);
    buildInPlace(m_levels, int(levels.size()));
    for (int i = 0; i < m_levels->Count(); ++i) {
        const T_DefensiveBattleInfo* level = defenceTables().GetDefensiveBattleInfoByLevel(levels[size_t(i)]);
        auto* item = m_levels->Data(i)->Find<D_Canvas>("CanvasItem");
        const int night = level->BeginID;
        item->setTag(night);
        item->RemoveAllEvent();
        onTap(item, this, [this, night] { _setSelectBattleId(night); });
        const bool drawn = night <= Defence::LastOpen, open = drawn && night <= playerDefence->cleared() + 1;
        showItem(item, night == m_night ? Chosen : open ? Open : Closed, level->LevelName);
        item->Show("NotOpen", !drawn);
        item->SetText("NotOpen", Texts::MoreToCome);
        item->Show("LockImg", !open && drawn);
    }
}

void DefensiveBattleFrame::reveal(int night) {
    for (int i = 0; i < m_levels->Count(); ++i)
        if (m_levels->Data(i)->Find("CanvasItem")->getTag() == night) scrollTo(m_levels, i);
}

void DefensiveBattleFrame::_refreshCanvasStart() {
    const bool passed = Defence::isPassed(m_night), may = m_attempts.canEnter();
    show(Page1 + "ButtonStart", !passed);
    for (const char* again : {"SmallStart", "CanvasClean"}) show(Page1 + again, passed);
    for (const char* button : {"ButtonStart", "SmallStart", "CanvasClean"}) enable(Page1 + button, may);
}

void DefensiveBattleFrame::_refreshCanvasReward() {
    const std::vector<Goods>& rewards = Defence::rewards(uint16_t(m_night));
    for (int i = 0; i < RewardCells; ++i) {
        auto* cell = get<D_Canvas>(Page1 + formatText("ItemCanvas%d", i));
        cell->setVisible(size_t(i) < rewards.size());
        if (!cell->isVisible()) continue;
        const Goods& reward = rewards[size_t(i)];
        showNightReward(cell, reward.type, reward.id, reward.amount, this);
    }
}

// --- Attempts

void DefensiveBattleFrame::UpdateBattleCount() {
    SceneManager::GetInstance()->GetSelfScene()->UpdateDefensiveBattleTip();
    if (!layout()) return;
    const auto& limits = defenceTables().defensiveBattleLimits();
    m_attempts.show({.left = GetMainPlayer()->defensiveAttempts,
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
    return !isWaiting() && GameLogic::Instance()->GetState() == StateMainCity && Defence::isOpen(m_night);
}

void DefensiveBattleFrame::touchable(bool on) {
    if (!layout()) return;
    for (const std::string& control :
         {std::string("HelpCanvas"), std::string("CloseImg"), Page1 + "CountCanvs.AddImage"})
        get(control)->SetTouchEnable(on);
    m_best->SetEnabled(on);
}

void DefensiveBattleFrame::_startFight() {
    if (!mayBegin()) return;
    if (m_attempts.needsTicket()) return FunctionHelp::WantToDo(HelpUseItem, TicketAndStart, this);
    DoRequestInstanceStart();
}

void DefensiveBattleFrame::DoRequestInstanceStart() {
    if (!GetMainPlayer()->GetBattleRequest() && m_lock.take())
        playerDefence->AttackDefensiveBattle(uint16_t(m_night));
}

void DefensiveBattleFrame::_startClean() {
    if (!mayBegin()) return;
    Close();
    CleanHeroSetting::Instance()->Show(SweepsDefence, m_night);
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
    constexpr uint32_t tooSlow = 20 * 60'000;
    show(Page1 + "LabelLoading", false);
    if (!m.page) {
        m_best->RemoveAll();
        m_topNight = m.count ? m.entries[0].value : 0;
        refreshTimes();
    }
    int place = m.page * m.EntriesAPage;
    for (const auto& entry : Message::entries(m.entries, m.count)) {
        auto* row = m_best->Append(true)->Find<D_Canvas>("CanvasRankItem");
        const Person person{entry.userId, text(entry.name)};
        row->SetText("LabelRankNum", placeText(++place));
        row->SetText("LabelName", person.name);
        row->SetText("LabelTime", entry.milliseconds < tooSlow ? timeOf(entry.milliseconds) : "");
        row->SetText("LabelRecordNum", nameOf(entry.value));
        row->RemoveAllEvent();
        onTap(row, this, [this, row, person] {
            if (person.userId > 0 && person.userId != GetMainPlayer()->GetUserId())
                m_menu.open(row, person, {PersonVisit});
        });
    }
    if (!m.page) m_best->AdjustViewAtIndex(0);
}

void DefensiveBattleFrame::refreshTimes() {
    const int nights = Defence::lastNight();
    buildInPlace(m_nights, (nights + NightsARow - 1) / NightsARow);
    for (int i = 0; i < m_nights->Count() * NightsARow; ++i) {
        const int night = i + 1;
        auto* item =
            m_nights->Data(i / NightsARow)->Find<D_Canvas>(formatText("CanvasItem_%d", i % NightsARow + 1));
        item->setVisible(night <= nights);
        item->setTag(night);
        showItem(item, night == m_timeNight ? Chosen : night <= m_topNight ? Open : Closed, nameOf(night));
        item->Show("WonImg", night <= playerDefence->held);
        item->RemoveAllEvent();
        onTap(item, this, [this, night] {
            m_timeNight = night;
            refreshTimes();
            RequestInstanceRank(MSG_RESP_INSTANCE_RANK::Fastest, uint16_t(night));
        });
        item->SetTouchEnable(night != m_timeNight && night <= m_topNight);
    }
}

void DefensiveBattleFrame::showFastest(const MSG_RESP_INSTANCE_RANK& m) {
    m_fastest->RemoveAll();
    show(Page2 + "LeftFrame.LabelLoading", false);
    const std::string name = nameOf(m.battle);
    if (name.empty()) return;
    setText(Page2 + "LeftFrame.RecordNum", name);
    int place = 0;
    for (const auto& entry : Message::entries(m.entries, m.count)) {
        D_Canvas* row = m_fastest->Append(true);
        row->SetText("LabelRankNum", std::to_string(++place));
        row->SetText("LabelName", text(entry.name));
        row->SetText("LabelTime", timeOf(uint32_t(entry.value)));
    }
    m_fastest->AdjustViewAtIndex(0);
}
