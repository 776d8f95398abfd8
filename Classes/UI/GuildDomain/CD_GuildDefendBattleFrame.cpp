#include "Classes/UI/GuildDomain/CD_GuildDefendBattleFrame.h"

#include <algorithm>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

namespace {

enum Phase { Fight = 1 };
constexpr float FightSeconds = 180.5f;  // the clock leaves out the half second, and begins with 3 minutes
constexpr const char* HeroList = "CanvasSoldier.ListBoxSoldier";
enum : uint32_t { TextEnough = 101020, TextHeld = 992754, TextGotThrough = 992755 };

// These are visible until the result is shown.
constexpr const char* fightParts[] = {"CanvasCenter", "CanvasTime", "CanvasRightTop", "CanvasSoldier"};

const GuildDefence& fight() { return GetConsortiaPlayer()->defence; }

}  // namespace

CD_GuildDefendBattleFrame::CD_GuildDefendBattleFrame()
    : BaseFrame("cd_guilddefendbattle.xml"),
      m_course({{.id = Fight,
                 .seconds = FightSeconds,
                 .tip = Texts::FightEndsIn,
                 .showsSpeedButton = true,
                 .then = [this] { RequestFinishBattle(); }}},
               WholeSeconds) {
    m_course.fast = true;
}

void CD_GuildDefendBattleFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    onClick("CanvasCenter.BtnEndBattle", [this] { RequestFinishBattle(); });
    onClick("CanvasWin.ExitBtn", [] {
        GetConsortiaPlayer()->defence.ClearGuildDefendBattle();
        GameStateMgr::Instance()->PopGameState(StateGuildDefend);
    });
    NC::AddListener(NC::HealthBegins, this, &CD_GuildDefendBattleFrame::beginHealth);
    NC::AddListener(NC::HealthChanges, this, &CD_GuildDefendBattleFrame::setHealth);
}

void CD_GuildDefendBattleFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasWin.ExitBtn.Label", Texts::Leave);
}

void CD_GuildDefendBattleFrame::_initData() {
    BaseFrame::_initData();
    m_resultEffects.stop();
    m_fallen.clear();
    m_health.clear();
    for (const char* part : fightParts) show(part);
    show("CanvasWin", false);
    setText("CanvasCenter.BtnEndBattle.Label", fight().isReplay() ? TextEnough : Texts::EndFight);
    setText("CanvasRightTop.LabelName", ChoosePlayer::Instance()->GetName());
    _initSoldier();
    m_course.reset();
    m_course.enter(Fight);
}

void CD_GuildDefendBattleFrame::Close(bool animated) {
    m_course.reset();
    m_resultEffects.stop();
    BaseFrame::Close(animated);
}

void CD_GuildDefendBattleFrame::Update(float seconds) {
    if (GetStatus() == BattleRuns) m_course.update(seconds);
}

E_BattleStatus CD_GuildDefendBattleFrame::GetStatus() const {
    return IsShow() && m_course.phase() == Fight ? BattleRuns : BattleClosed;
}

void CD_GuildDefendBattleFrame::RequestFinishBattle() {
    if (GetStatus() != BattleRuns) return;
    m_course.reset();
    SceneBattleProcessor::Instance()->EndBattle();
    _showBattleResult();
}

void CD_GuildDefendBattleFrame::_showBattleResult() {
    for (const char* part : fightParts) show(part, false);
    show("CanvasWin");
    const bool won = fight().isWon();
    setText("CanvasWin.Pane.Said", won ? "" : GetTextInfo(TextGotThrough));
    std::string fallen;  // in the form that `showLosses` reads
    for (const auto& hero : fight().heroes())
        if (hasFallen(hero.id)) fallen += engine::formatText("%d,%d#", hero.kind, hero.level);
    showLosses(fallen, get<D_Canvas>("CanvasWin.Pane.Losses"));
    BattleFinale::gather(get<D_Canvas>("CanvasWin.Head"), get<D_Canvas>("CanvasWin.Pane"),
                         {get("CanvasWin.ExitBtn")});
    BattleFinale::Ending end{.won = won, .light = BattleFinale::NightLight};
    if (won) end.word = GetTextInfo(TextHeld);
    BattleFinale::show(m_resultEffects, get<D_Canvas>("CanvasWin.Head"), end);
}

// --- The guild heroes who defend the hill

// Fills the list of heroes: the fallen ones are last, and if there are few heroes, empty cells fill the row.
void CD_GuildDefendBattleFrame::_initSoldier() {
    constexpr size_t seenAtOnce = 8;
    auto* list = get<D_ListBox>(HeroList);
    std::vector<const MSG_GUILD_HERO_BATTLE_INFO*> heroes;
    for (const auto& hero : fight().heroes()) heroes.push_back(&hero);
    std::stable_partition(heroes.begin(), heroes.end(), [this](auto* hero) { return !hasFallen(hero->id); });
    heroes.resize(std::max(heroes.size(), seenAtOnce));  // with null for the empty cells
    list->Build(int(heroes.size()));
    for (size_t i = 0; i < heroes.size(); ++i)
        fill(list->Data(int(i))->Find<D_Canvas>("ItemCanvas"), heroes[i]);
}

void CD_GuildDefendBattleFrame::fill(D_Canvas* item, const MSG_GUILD_HERO_BATTLE_INFO* hero) {
    const bool fallen = hero && hasFallen(hero->id);
    item->setTag(hero ? hero->id : 0);
    item->Show("ImgBkg1", !hero);
    for (const char* part : {"ImgBkg", "ImgSoldier", "LabelNum"}) item->Show(part, hero);
    item->Show("ImgDead", fallen);
    if (hero) {
        const T_HeroInfo* kind = heroTables().GetHeroInfo(hero->kind);
        item->SetPicture("ImgSoldier", kind ? kind->Icon_s : "");
        item->SetText("LabelNum", levelText(hero->level));
    }
    showHealth(item);
    for (const char* part : {"ImgSoldier", "ImgBkg"}) item->Find<D_Image>(part)->SetGray(fallen);
}

bool CD_GuildDefendBattleFrame::hasFallen(uint32_t hero) const {
    return std::ranges::find(m_fallen, hero) != m_fallen.end();
}

void CD_GuildDefendBattleFrame::setHealth(uint32_t hero, int maximum, int now) {
    if (!IsShow()) return;
    m_health[hero] = {std::max(maximum, 1), now};
    auto* list = get<D_ListBox>(HeroList);
    for (int i = 0; i < list->Count(); ++i) {
        auto* item = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        if (uint32_t(item->getTag()) == hero) showHealth(item);
    }
}

void CD_GuildDefendBattleFrame::showHealth(D_Canvas* item) const {
    const auto id = uint32_t(item->getTag());
    const auto known = m_health.find(id);
    const Health health = known == m_health.end() ? Health{} : known->second;
    const bool fights = id && health.now >= 0 && !hasFallen(id);
    auto* bar = item->Find<D_Progress>("ProgressHp");
    bar->setVisible(fights);
    bar->SetMaximum(health.maximum);
    bar->SetContentValue(std::max(health.now, 0));
}

void CD_GuildDefendBattleFrame::HeroDead(uint32_t hero) {
    if (!IsShow() || hasFallen(hero)) return;
    m_fallen.push_back(hero);
    _initSoldier();
}
