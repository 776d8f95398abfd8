#include "Classes/UI/Battle/BattleFrame.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/ReadAhead.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Thumb.h"

using namespace engine;

namespace {

constexpr float Patience = 15;  // seconds to wait for a result, which the slowest player of a team delays
constexpr int StarsInAll = int(std::size(PercentForStar));

enum : uint32_t {
    TextPrepare = 1501,
    TextLoot = 1503,
    TextNext = 1507,
    TextNoCoins = 1628,
    TextDefeat = 1516,
    TextQuitReplay = 34128,
    TextPrize = 44206,
    TextNextStar = 990604,
    TextTwoStars = 990610,
    TextLampOrMore = 990611
};

// The phases of replays, numbered after those of E_BattleStatus.
enum { ReplayWaits = BattleEnded + 1, ReplayRuns };

LeaguePrize prize() {
    const auto& league = BattleHub::get().leaguePrize;
    return league ? league() : LeaguePrize();
}

std::string starPath(int star) { return formatText("CanvasDamage.CanvasStar.ImageStar_%d", star); }

}  // namespace

BattleFrame::BattleFrame(std::string layout)
    : PlayerInfoFrame(std::move(layout)),
      m_course({{.id = BattlePrepares,
                 .seconds = LookAroundSeconds,
                 .tip = TextPrepare,
                 .then = [this] { SetStatus(BattleRuns); }},
                {.id = BattleRuns,
                 .seconds = RaidSeconds,
                 .tip = Texts::FightEndsIn,
                 .showsSpeedButton = true,
                 .then = [this] { SetStatus(BattleFinishes); }},
                {.id = BattleFinishes, .seconds = Patience, .showsClock = false},
                {.id = ReplayWaits,
                 .seconds = LookAroundSeconds,
                 .tip = TextPrepare,
                 .showsSpeedButton = true,
                 .largeLastSeconds = false,
                 .then = [this] { BattleReplayBegin(); }},
                {.id = ReplayRuns,
                 .seconds = RaidSeconds,
                 .tip = Texts::FightEndsIn,
                 .showsSpeedButton = true,
                 .largeLastSeconds = false}}) {
    BattleHub::get().screens.push_back(this);
}

bool BattleFrame::isReplay() { return GameLogic::Instance()->GetState() == StateRaidReplay; }
const BattleLook& BattleFrame::look() { return battleLook(GameLogic::Instance()->GetState()); }

PlayerBase& BattleFrame::defender() const { return *GameLogic::Instance()->GetBattlePlayer(); }

// --- Set-up

void BattleFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    bindStores("SelfMoneyCanvs", "SelfCrystalCanvs");
    find(m_end, "CanvasCenter.BtnEndBattle");
    find(m_next, "CanvasNext");
    find(m_damage, "CanvasDamage");
    find(m_damageLabel, "CanvasDamage.LabelDamage");
    for (D_Control* button : {m_end, static_cast<D_Control*>(m_next)})
        onClick(button, &BattleFrame::_btnClick);
    m_course.attach(*m_pFrame);
    m_guardian.attach(optional("CanvasProtector"));
    D_Label *money = nullptr, *crystal = nullptr;
    find(money, "CanvasRightTop.MoneyCanvas.LabelNum");
    find(crystal, "CanvasRightTop.CrystalCanvas.LabelNum");
    m_defenderMoney.attach(money);
    m_defenderCrystal.attach(crystal);
    D_ListBox *units = nullptr, *spells = nullptr;
    find(units, "CanvasSoldier.ListBoxSoldier");
    find(spells, "CanvasMagic.ListBoxMagic");
    const auto castAtOnce = [this] {
        float x = 0, y = 0;  // these spells need no position
        SendSoldier(x, y);
    };
    m_strips->attach(units, spells, castAtOnce);
    NC::AddListener(NC::HealthBegins, this, &BattleFrame::InitHeroHp);
    NC::AddListener(NC::HealthChanges, this, &BattleFrame::ModifyHeroHp);
}

void BattleFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText("CanvasRightTop.LabelDefeat", TextDefeat);
    setText("CanvasNext.LabelNext", TextNext);
}

void BattleFrame::_initData() {
    PlayerInfoFrame::_initData();
    m_begun = false;
    m_percent = m_stars = 0;
    m_time = m_lastReport = 0;
    m_damageLabel->SetText("0%");
    for (int star = 1; star <= StarsInAll; ++star) show(starPath(star), false);
    for (const char* part : {"CanvasBuffs", "CanvasNearStar"}) show(part, false);
    m_damage->setVisible(false);
    m_next->stopActions();
    m_next->setVisible(false);
    m_plunderBonus = 0;
    m_broughtHome = m_leftBehind = {};
    _cleanBossMagicPlay();
    _initBossCanvas();
    const bool replay = isReplay();
    if (replay)
        m_course.speed->apply = [](int factor) { GameBattlePlayer::Instance()->SetGameVideoPlayerX(factor); };
    else
        m_course.speed->apply = nullptr;
    m_course.fast = look().fast;
    m_course.reset();
    for (const char* strip : {"CanvasSoldier", "CanvasMagic", "CanvasProtector"}) show(strip, !replay);
    if (auto* label = optional<D_Label>("CanvasCenter.BtnEndBattle.Label"))
        label->SetTextId(replay ? TextQuitReplay : Texts::EndFight);
    for (const char* store : {"SelfMoneyCanvs", "SelfCrystalCanvs"}) show(store, look().ownStores);
    for (int type : {MaxMoneyChanged, MaxCrystalChanged, MoneyChanged, CrystalChanged})
        UpdatePlayerInfoData(type, false);
    _initRightTop();
    clearArmy();
    if (replay) return m_course.enter(ReplayWaits);
    SetStatus(BattlePrepares);
    if (look().beginsAtOnce) {
        Stage::Instance()->SetBattleFrameCount(RaidSeconds * battle::FramesASecond);
        show("CanvasMagic", false);
        return SetStatus(BattleRuns);
    }
    _initSoldier();
    _initMagic();
    show("CanvasMagic", !m_magicLeft.empty());
}

void BattleFrame::Close(bool animated) {
    m_begun = false;
    if (IsShow()) {
        _cleanBossMagicPlay();
        m_course.speed->set(1);
        Stage::Instance()->ReSetBattleFrameCount();
    }
    PlayerInfoFrame::Close(animated);
}

// --- The course of a battle

E_BattleStatus BattleFrame::GetStatus() const {
    const int phase = m_course.phase();
    return IsShow() && phase >= BattlePrepares && phase <= BattleEnded ? E_BattleStatus(phase) : BattleClosed;
}

void BattleFrame::SetStatus(E_BattleStatus status) {
    const int phaseBefore = m_course.phase();
    if (status == phaseBefore) return;
    const float secondsLeft = m_course.secondsLeft();
    m_course.enter(status);
    if (!IsShow()) return;
    switch (status) {
        case BattlePrepares:
            _updateReflashCanvas();
            m_damage->setVisible(false);
            return;
        case BattleRuns:
            m_begun = true;
            GetMainPlayer()->Beginbattle();
            // The fight may begin by itself just before the player taps the button for another opponent. The
            // button stays for a moment, so that his tap sends no unit to the map below it.
            m_next->run(Sequence::create(
                Delay::create(DoubleTap),
                Call::create(bind(m_next, [](Node* button) { button->setVisible(false); }))));
            m_damage->setVisible(look().damage);
            useHeldBuffs();
            // The fight has begun: closes a question about another opponent, such as whether to pay for one.
            Screens::close("PayAlertFrame", false);
            return;
        case BattleFinishes: return requestResult(phaseBefore, secondsLeft);
        case BattleClosed:
        case BattleEnded: return;
    }
}

// Requests the result. If that fails, since the connection is lost, the phase before goes on with the seconds
// that were left.
void BattleFrame::requestResult(int phaseBefore, float secondsLeft) {
    Stage::Instance()->ReSetBattleFrameCount();
    if (!GetMainPlayer()->FinishAttack()) {
        m_course.enter(phaseBefore);
        m_course.setSecondsLeft(secondsLeft);
    } else if (phaseBefore == BattleRuns) {
        SceneBattleProcessor::Instance()->EndBattle();
    } else {
        SetStatus(BattleEnded);
    }
}

void BattleFrame::Update(float seconds) {
    if (!IsShow()) return;
    const E_BattleStatus before = GetStatus();
    const float battleSeconds = seconds * float(m_course.speed->factor());
    m_course.update(seconds);
    if (GetStatus() != before) return;
    if (before != BattlePrepares && before != BattleRuns) return;
    _updateBossCanvas();
    UpdateRob();
    m_time += battleSeconds;
    constexpr bool force = false;
    CheckBattle(force);
}

void BattleFrame::RequestFinishBattle() {
    if (IsShow()) SetStatus(BattleFinishes);
}

void BattleFrame::BattleResult(const MSG_RESP_FINISHBATTLE& result) {
    const bool worthAReport = m_begun;
    SetStatus(BattleEnded);
    Close();
    if (!worthAReport) return;
    report(result);
    StepManager::Instance()->checkStep(true);
}

void BattleFrame::report(const MSG_RESP_FINISHBATTLE& result) { BattleReportFrame::Instance()->Show(result); }
void BattleFrame::goHome() { Battles::home(look().home); }

void BattleFrame::endBattle() {
    if (!IsShow()) return;
    defender().ResetAll();
    m_course.enter(BattleEnded);
    Close();
    GameAIManager::Instance()->endBattle();
}

void BattleFrame::BattleReplayBegin() {
    if (isReplay() && m_course.phase() == ReplayWaits) m_course.enter(ReplayRuns);
}

// --- Buttons

void BattleFrame::_btnClick(D_Control* control) {
    if (control == m_end) endClick();
    if (control == m_next && !m_begun) nextOpponent();
}

void BattleFrame::endClick() {
    if (isReplay()) {
        GameBattlePlayer::Instance()->Reset();
        const char* mail = look().home;  // read before the state changes
        Battles::home();
        return Screens::showAgain(mail);
    }
    const bool isLate = m_course.phase() == BattleFinishes && m_course.secondsLeft() <= 0;
    const bool getsResult = m_begun || look().reported;
    SetStatus(BattleFinishes);
    if (getsResult && !isLate) return;
    // Leaves without a result: nothing has happened, or the server hasn't answered in time.
    m_course.enter(BattleEnded);
    defender().ResetAll();
    goHome();
}

// Updates the button for another opponent. It shows the price in coins, or in the league how many searches
// are left today.
void BattleFrame::_updateReflashCanvas() {
    const bool league = g_BattleType == BattleLeague;
    const int searches = prize().searches;
    m_next->setVisible(league ? searches > 0 : g_BattleType == BattleSearch);
    show("CanvasNext.ProduceImage", !league);
    setText("CanvasNext.LabelNum", league ? formatText("%d/%d", searches, LeagueSearchesADay)
                                          : std::to_string(GetMainPlayer()->GetFindBattleMoney()));
}

void BattleFrame::nextOpponent() {
    if (g_BattleType == BattleLeague) {
        endBattle();
        if (const auto& next = BattleHub::get().nextLeagueBattle) next();
        return;
    }
    Player* player = GetMainPlayer();
    if (!player->CheckBattle()) return say(Texts::NoFighters);
    if (player->GetMoney() < player->GetFindBattleMoney()) return say(TextNoCoins);
    const int entrance = player->entrance;  // so that he later returns to the same place as before
    endBattle();
    player->AttackPlayer(Player::Anybody, entrance);
}

// --- The defender's resources

void BattleFrame::_initRightTop() {
    const EnemyShown enemy = look().enemy;
    const bool league = enemy == EnemyShown::Prize, showsGains = league || enemy == EnemyShown::Stores;
    show("CanvasRightTop", enemy != EnemyShown::Nothing);
    if (enemy == EnemyShown::Nothing) return;
    if (auto* name = optional<D_Label>("CanvasRightTop.LabelName")) name->SetText(defender().GetName());
    for (const char* part : {"Ground", "LabelLoot", "MoneyCanvas", "CrystalCanvas", "HonorCanvas",
                             "DefeatHonorCanvas", "LabelDefeat"})
        show(std::string("CanvasRightTop.") + part, showsGains);
    if (!showsGains) return;
    showDefeat();
    setText("CanvasRightTop.LabelLoot", league ? TextPrize : TextLoot);
    setPicture("CanvasRightTop.MoneyCanvas.ImagePro",
               league ? "ui/res/main/main_honor.png" : "ui/res/money.png.pvr.ccz");
    setPicture("CanvasRightTop.CrystalCanvas.ImagePro",
               league ? "ui/res/itemshop/exploit.png" : "ui/res/crystal.png.pvr.ccz");
    if (league) {
        show("CanvasRightTop.HonorCanvas", false);
        m_defenderMoney.set(prize().honor);
        m_defenderCrystal.set(prize().points);
        return;
    }
    constexpr bool animated = false;
    showStorage(StorageMoneyChanged, animated);
    showStorage(StorageCrystalChanged, animated);
    showHonor();
}

// Opponents whom the player has chosen himself bring no ribbons.
void BattleFrame::showHonor() {
    setText("CanvasRightTop.HonorCanvas.LabelNum",
            std::to_string(g_BattleType == BattlePlayer ? 0 : int(defender().GetHonorPoint())));
}

// Shows how many ribbons a defeat costs, by the player's place on the Contest Green and the power of both.
void BattleFrame::showDefeat() {
    const int cost = honorAtStake(playerRacing->rank, GetMainPlayer()->GetBattlePower(),
                                  defender().GetBattlePower(), g_BattleType == BattlePlayer);
    const bool costs = look().defeatCosts && cost > 0;
    for (const char* part : {"CanvasRightTop.DefeatHonorCanvas", "CanvasRightTop.LabelDefeat"})
        show(part, costs);
    setText("CanvasRightTop.DefeatHonorCanvas.LabelNum", std::to_string(-cost));
}

void BattleFrame::showStorage(int type, bool animated) {
    const bool money = type == StorageMoneyChanged;
    CountingLabel& number = money ? m_defenderMoney : m_defenderCrystal;
    const int value = money ? defender().GetStorageMoney() : defender().GetStorageCrystal();
    if (animated)
        number.runTo(value);
    else
        number.set(value);
}

void BattleFrame::UpdatePlayerStorage(int type) {
    if (!IsShow() || look().enemy != EnemyShown::Stores) return;
    constexpr bool animated = true;
    switch (type) {
        case StorageMoneyChanged:
        case StorageCrystalChanged: return showStorage(type, animated);
        case HonorChanged: return showHonor();
        case BattlePowerChanged: return showDefeat();
        default: return;
    }
}

void BattleFrame::UpdateRob() {
    if (GetStatus() == BattlePrepares || !look().robs) return;
    const SceneBattleProcessor::Loot robbed = SceneBattleProcessor::Instance()->TakeRobbed();
    const auto sum = [](const SceneBattleProcessor::Robbed& byBuilding) {
        int total = 0;
        for (auto [building, amount] : byBuilding) total += amount;
        return total;
    };
    const int money = sum(robbed.money), crystal = sum(robbed.crystal);
    if (money <= 0 && crystal <= 0) return;
    // If the server replays the battle from the player's operations, it needs no reports of loot.
    if (!SceneBattleInterface::Instance()->GetSceneBattleMode())
        RequesGetbattleResource(robbed.money, robbed.crystal);
    // Adds the guild's bonus, and returns how much of the sum fits into the player's store. The rest is lost.
    const auto bringHome = [this](int amount, int room, int& broughtHome, int& leftBehind) {
        const int gained = int(int64_t(amount) * (100 + m_plunderBonus) / 100);
        const int fits = std::min(gained, std::max(room, 0));
        broughtHome += fits;
        leftBehind += gained - fits;
        return fits;
    };
    Player* player = GetMainPlayer();
    if (money > 0) {
        defender().ModifyStorageMoney(-money);
        player->ModifyMoney(bringHome(money, player->GetMaxMoney() - player->GetMoney(), m_broughtHome.money,
                                      m_leftBehind.money));
    }
    if (crystal > 0) {
        defender().ModifyStorageCrystal(-crystal);
        player->ModifyCrystal(bringHome(crystal, player->GetMaxCrystal() - player->GetCrystal(),
                                        m_broughtHome.crystal, m_leftBehind.crystal));
    }
}

void BattleFrame::FinishingAttack() {
    if (!IsShow()) return;
    constexpr bool force = true;
    CheckBattle(force);
    UpdateRob();
    _updateBossCanvas();
    // The battle has ended by itself, so the screen doesn't have to end it.
    if (GetStatus() == BattleRuns) m_course.enter(BattleFinishes);
    // Preloads the pictures of the report while the server computes the result.
    readAhead(BattleReportFrame::Instance());
    BattleGround::preloadCelebration();
}

void BattleFrame::SetDamageStar(uint8_t percent, uint8_t stars) {
    if (!IsShow()) return;
    m_damageLabel->SetText(formatText("%d%%", percent));
    for (int star = m_stars + 1; star <= stars; ++star)
        if (D_Control* bright = optional(starPath(star))) _starStarPlay(bright);
    m_percent = percent;
    m_stars = std::max(m_stars, stars);
    showNextStar();
}

// Shows how little damage is missing for the next star, before the player ends the battle. Destroying the
// Great Lamp gives a star, but none before half of the town is destroyed. In ordinary dungeons, the text
// doesn't name the lamp, since the Grumbles have another building in its place.
void BattleFrame::showNextStar() {
    constexpr int near = 10;  // percent
    const int missing = m_stars < StarsInAll ? PercentForStar[m_stars] - m_percent : 0;
    const bool lampFell =
        std::ranges::none_of(SceneBattleProcessor::Instance()->region.buildings, [](const auto* house) {
            return battle::isHouse(*house, HouseKind::GreatLamp) && !house->GetIsDead();
        });
    uint32_t text = TextNextStar;
    if (lampFell && m_stars == 0)
        text = TextTwoStars;
    else if (!lampFell && m_stars == 1 && GameLogic::Instance()->GetState() != StateDungeon)
        text = TextLampOrMore;
    // The texts that depend on the lamp are shown even if much damage is missing.
    const bool isShown = missing > 0 && (missing <= near || text != TextNextStar);
    show("CanvasNearStar", isShown);
    if (isShown) setText("CanvasNearStar.Label", formatText(GetTextInfo(text), missing));
}

// The star fades in at twice its size, and shrinks.
void BattleFrame::_starStarPlay(D_Control* star) {
    constexpr float shrinkSeconds = 0.3f, fadeSeconds = 0.2f;
    star->stopActions();
    star->setVisible(true);
    star->setScale(2);
    star->run(ScaleBy::create(shrinkSeconds, 0.5f));
    if (auto* image = dynamic_cast<D_Image*>(star)) {
        image->setOpacity(0);
        image->run(FadeIn::create(fadeSeconds));
    }
}
