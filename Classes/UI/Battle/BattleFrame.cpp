#include "Classes/UI/Battle/BattleFrame.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/Stage.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr float PrepareSeconds = 30, BattleSeconds = 180;
constexpr int StepsASecond = 30;

enum : uint32_t {
    TextPrepare = 1501,
    TextBattle = 1502,
    TextLoot = 1503,
    TextEnd = 1504,
    TextNext = 1507,
    TextNobody = 1509,
    TextDefeat = 1516,
    TextFast = 34838,
    TextQuitReplay = 34128,
};

}  // namespace

// How the screen looks in a mode. Raids show everything.
struct BattleFrame::Mode {
    int state;
    bool beginsAtOnce = false;  // nobody deploys
    bool fast = false;          // may be speeded up
    bool ownStores = true;
    bool loot = true;    // what the defender has, else at most his name
    bool named = true;   // the defender
    bool damage = true;  // percent and stars
};

const BattleFrame::Mode& BattleFrame::mode() const {
    static constexpr Mode modes[] = {
        {.state = StateRaidReplay, .fast = true, .ownStores = false, .loot = false, .named = false},
        {.state = StateGuildBoss, .ownStores = false, .loot = false, .named = false, .damage = false},
        {.state = StateLeague, .ownStores = false},
        {.state = StateTeamDungeon,
         .beginsAtOnce = true,
         .fast = true,
         .ownStores = false,
         .loot = false,
         .damage = false},
        {.state = StateTeamDefendBattle,
         .beginsAtOnce = true,
         .fast = true,
         .ownStores = false,
         .loot = false,
         .damage = false},
        {.state = StateWorldBossLegion, .ownStores = false, .loot = false, .named = false, .damage = false},
        {.state = StateUnchartedBoss, .fast = true, .ownStores = false, .loot = false, .damage = false},
        {.state = StateCoopRoom,
         .beginsAtOnce = true,
         .ownStores = false,
         .loot = false,
         .named = false,
         .damage = false},
        {.state = StateFriendBattle, .ownStores = false, .loot = false},
    };
    static constexpr Mode raid{.state = StateRaid};
    const int state = GameLogic::Instance()->GetState();
    auto found =
        std::find_if(std::begin(modes), std::end(modes), [=](const Mode& m) { return m.state == state; });
    return found == std::end(modes) ? raid : *found;
}

bool BattleFrame::isWatched() const { return mode().beginsAtOnce; }

BattleFrame::BattleFrame() : PlayerInfoFrame("Battle.xml") {
    BattleHub::get().screens.push_back(this);
    BattleHub::get().status = [this] { return GetStatus(); };
}

bool BattleFrame::isReplay() { return GameLogic::Instance()->GetState() == StateRaidReplay; }

PlayerBase& BattleFrame::defender() const { return *GameLogic::Instance()->GetBattlePlayer(); }

// --- Set-up

void BattleFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    bindStores("SelfMoneyCanvs", "SelfCrystalCanvs");
    find(m_end, "CanvasCenter.BtnEndBattle");
    find(m_timeLabel, "CanvasCenter.CanvasTime.LabelTime");
    find(m_lastSeconds, "CanvasCenter.CanvasTime.LabelTime_1");
    find(m_tip, "CanvasCenter.CanvasTime.LabelTip");
    find(m_next, "CanvasNext");
    find(m_speedButton, "BtnSpeed");
    find(m_damage, "CanvasDamage");
    find(m_damageLabel, "CanvasDamage.LabelDamage");
    for (D_Control* button : {m_end, static_cast<D_Control*>(m_next), m_speedButton})
        onClick(button, &BattleFrame::_btnClick);
    D_Label *money = nullptr, *crystal = nullptr;
    find(money, "CanvasRightTop.MoneyCanvas.LabelNum");
    find(crystal, "CanvasRightTop.CrystalCanvas.LabelNum");
    m_defenderMoney.attach(money);
    m_defenderCrystal.attach(crystal);
    findStrips();
}

void BattleFrame::_setText() {
    PlayerInfoFrame::_setText();
    const std::pair<const char*, uint32_t> captions[] = {{"CanvasRightTop.LabelLoot", TextLoot},
                                                         {"CanvasRightTop.LabelDefeat", TextDefeat},
                                                         {"CanvasNext.LabelNext", TextNext}};
    for (auto [path, text] : captions)
        if (auto* label = optional<D_Label>(path)) label->SetText(GetTextInfo(text));
}

void BattleFrame::show(const std::string& path, bool visible) {
    if (D_Control* control = optional(path)) control->setVisible(visible);
}

void BattleFrame::_initData() {
    PlayerInfoFrame::_initData();
    const Mode& mode = this->mode();
    m_status = BattleClosed;
    m_begun = m_replayBegun = false;
    m_percent = m_stars = 0;
    m_time = m_lastReport = 0;
    m_lastSeconds->stopActions();
    m_damageLabel->SetText("0%");
    for (int star = 1; star <= 3; ++star)
        show(formatText("CanvasDamage.CanvasStar.ImageStar_%d", star), false);
    for (const char* later : {"CanvasMagicPlay", "CanvasBosses", "CanvasBuffs", "CanvasWorldBoss"})
        show(later, false);
    m_damage->setVisible(false);
    m_next->setVisible(false);
    m_speedButton->setVisible(false);
    setSpeed(1);
    const bool replay = isReplay();
    for (const char* strip : {"CanvasSoldier", "CanvasMagic", "CanvasProtector"}) show(strip, !replay);
    if (auto* label = optional<D_Label>("CanvasCenter.BtnEndBattle.Label"))
        label->SetText(GetTextInfo(replay ? TextQuitReplay : TextEnd));
    for (const char* store : {"SelfMoneyCanvs", "SelfCrystalCanvs"}) show(store, mode.ownStores);
    for (int type : {MaxMoneyChanged, MaxCrystalChanged, MoneyChanged, CrystalChanged})
        UpdatePlayerInfoData(type, false);
    _initRightTop();
    clearStrips();
    if (replay) {
        m_speedButton->setVisible(true);
        setTip(TextPrepare);
        m_countdown = PrepareSeconds;
        return showTime();
    }
    SetStatus(BattlePrepares);
    if (mode.beginsAtOnce) {
        Stage::Instance()->SetBattleFrameCount(int(BattleSeconds) * StepsASecond);
        show("CanvasMagic", false);
        return SetStatus(BattleRuns);
    }
    _initSoldier();
    _initMagic();
}

void BattleFrame::Close(bool animated) {
    m_begun = false;
    if (IsShow()) {
        setSpeed(1);
        Stage::Instance()->ReSetBattleFrameCount();
    }
    PlayerInfoFrame::Close(animated);
}

// --- The course of a battle

void BattleFrame::setTip(uint32_t text) { m_tip->SetText(GetTextInfo(text)); }

void BattleFrame::SetStatus(E_BattleStatus status) {
    if (status == m_status) return;
    const E_BattleStatus before = std::exchange(m_status, status);
    setSpeed(1);
    if (!IsShow()) return;
    const Mode& mode = this->mode();
    m_speedButton->setVisible(mode.fast && status == BattleRuns);
    switch (status) {
        case BattlePrepares:
            setTip(TextPrepare);
            // The server may pick another one.
            m_next->setVisible(g_BattleType == BattleSearch || g_BattleType == BattleLeague);
            if (auto* price = optional<D_Label>("CanvasNext.LabelNum"))
                price->SetText(std::to_string(GetMainPlayer()->GetFindBattleMoney()));
            m_damage->setVisible(false);
            m_countdown = PrepareSeconds;
            return Update(0);
        case BattleRuns:
            m_countdown = BattleSeconds;
            m_begun = true;
            GetMainPlayer()->Beginbattle();
            setTip(TextBattle);
            m_next->setVisible(false);
            m_damage->setVisible(mode.damage);
            return Update(0);
        case BattleFinishes:
            Stage::Instance()->ReSetBattleFrameCount();
            if (!GetMainPlayer()->FinishAttack(0))
                m_status = before;
            else if (before == BattleRuns)
                SceneBattleProcessor::Instance()->EndBattle();
            else
                SetStatus(BattleEnded);
            return;
        default: return;
    }
}

void BattleFrame::Update(float seconds) {
    if (!IsShow()) return;
    const float step = seconds * float(m_speed);
    if (isReplay()) {
        m_countdown -= step;
        if (m_countdown < 0) m_replayBegun ? void(m_countdown = 0) : BattleReplayBegin();
        return showTime();
    }
    if (m_status != BattlePrepares && m_status != BattleRuns) return;
    // Where the server allots the battle's steps, the last second lasts until they are used up.
    if (m_countdown <= step && Stage::Instance()->GetBattleFrameCount() < 1) {
        m_lastSeconds->setVisible(false);
        return SetStatus(m_status == BattlePrepares ? BattleRuns : BattleFinishes);
    }
    m_countdown = std::max(m_countdown - step, 0.f);
    showTime();
    UpdateRob();
    m_time += step;
    CheckBattle(false);
}

void BattleFrame::showTime() {
    const int seconds = int(m_countdown + 0.5f);
    m_timeLabel->SetText(seconds < 61 ? formatText("%ds", seconds)
                                      : formatText("%dm %ds", seconds / 60, seconds % 60));
    constexpr int last = 3;
    const bool ends = !isReplay() && seconds <= last;
    m_timeLabel->setVisible(!ends);
    m_lastSeconds->setVisible(ends);
    if (!ends) return;
    m_lastSeconds->stopActions();
    m_lastSeconds->StopFadeOut();
    m_lastSeconds->SetText(std::to_string(seconds));
    m_lastSeconds->setScale(1);
    m_lastSeconds->run(ScaleBy::create(0.6f, 2));
    m_lastSeconds->FadeOut(1);
}

void BattleFrame::RequestFinishBattle() {
    if (IsShow()) SetStatus(BattleFinishes);
}

void BattleFrame::endBattle() {
    if (!IsShow()) return;
    defender().ResetAll();
    m_status = BattleEnded;
    Close();
    GameAIManager::Instance()->endBattle();
}

void BattleFrame::BattleReplayBegin() {
    if (!isReplay() || std::exchange(m_replayBegun, true)) return;
    m_countdown = BattleSeconds;
    setTip(TextBattle);
    Update(0);
}

// --- Buttons

void BattleFrame::_btnClick(D_Control* control) {
    if (control == m_end) endClick();
    if (control == m_next) nextOpponent();
    if (control == m_speedButton) speedClick();
}

void BattleFrame::endClick() {
    if (isReplay()) {
        GameBattlePlayer::Instance()->Reset();
        GameLogic::Instance()->SetGameState(StateMainCity);
        return Screens::showAgain("EmailFrame");
    }
    const bool begun = m_begun;
    SetStatus(BattleFinishes);
    if (!begun) leave();
}

// Nothing has happened: home again, or wherever the mode was entered.
void BattleFrame::leave() {
    m_status = BattleEnded;
    const GameStateInfo& state = gameState(GameLogic::Instance()->GetState());
    defender().ResetAll();
    if (state.pushed)
        GameStateMgr::Instance()->PopGameState(state.state);
    else
        GameLogic::Instance()->SetGameState(StateMainCity);
    if (state.heroes == BattleHeroes::ListedOrDungeon && !StepManager::Instance()->IsRunning())
        Screens::show("DungenMainFrame");
}

void BattleFrame::nextOpponent() {
    Player* player = GetMainPlayer();
    if (!player->CheckBattle()) return MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNobody);
    const int from = player->entrance;
    endBattle();
    player->AttackPlayer(Player::Anybody, from, false);
}

void BattleFrame::speedClick() {
    setSpeed(m_speed == 4 ? 1 : m_speed * 2);
    if (m_speed > 1 && !isReplay()) MsgInfoFrame::Instance()->ShowMsgWithTextID(TextFast);
}

void BattleFrame::setSpeed(int speed) {
    m_speed = speed;
    if (isReplay())
        GameBattlePlayer::Instance()->SetGameVideoPlayerX(speed);
    else
        Stage::Instance()->SetSpeedUp(speed);
    if (auto* label = optional<D_Label>("BtnSpeed.Label")) label->SetText(std::to_string(speed));
}

// --- What the defender has, and loses

void BattleFrame::_initRightTop() {
    const Mode& mode = this->mode();
    show("CanvasRightTop", mode.named);
    if (!mode.named) return;
    if (auto* name = optional<D_Label>("CanvasRightTop.LabelName")) name->SetText(defender().GetName());
    for (const char* part :
         {"LabelLoot", "MoneyCanvas", "CrystalCanvas", "HonorCanvas", "DefeatHonorCanvas", "LabelDefeat"})
        show(std::string("CanvasRightTop.") + part, mode.loot);
    if (!mode.loot) return;
    showStorage(StorageMoneyChanged, false);
    showStorage(StorageCrystalChanged, false);
    if (auto* honor = optional<D_Label>("CanvasRightTop.HonorCanvas.LabelNum"))
        honor->SetText(std::to_string(g_BattleType == BattlePlayer ? 0 : int(defender().GetHonorPoint())));

    // What a defeat costs, by the player's rank in the arena.
    show("CanvasRightTop.DefeatHonorCanvas", false);
    show("CanvasRightTop.LabelDefeat", false);
}

void BattleFrame::showStorage(int type, bool animated) {
    const bool money = type == StorageMoneyChanged;
    CountingLabel& number = money ? m_defenderMoney : m_defenderCrystal;
    const int value = money ? defender().GetStorageMoney() : defender().GetStorageCrystal();
    animated ? number.runTo(value) : number.set(value);
}

void BattleFrame::UpdatePlayerStorage(int type) {
    if (IsShow() && (type == StorageMoneyChanged || type == StorageCrystalChanged)) showStorage(type, true);
}

void BattleFrame::UpdateRob() {
    if (m_status == BattlePrepares || !mode().loot) return;
    SceneBattleProcessor* battle = SceneBattleProcessor::Instance();
    const auto robbed = battle->TakeRobbed();
    const auto sum = [](const SceneBattleProcessor::Robbed& from) {
        int total = 0;
        for (auto [building, amount] : from) total += amount;
        return total;
    };
    const int money = sum(robbed.money), crystal = sum(robbed.crystal);
    if (money <= 0 && crystal <= 0) return;
    if (!SceneBattleInterface::Instance()->GetSceneBattleMode())
        RequesGetbattleResource(robbed.money, robbed.crystal);
    // What doesn't fit at home is lost.
    Player* player = GetMainPlayer();
    if (money > 0) {
        defender().ModifyStorageMoney(-money);
        player->ModifyMoney(std::min(money, std::max(player->GetMaxMoney() - player->GetMoney(), 0)));
    }
    if (crystal > 0) {
        defender().ModifyStorageCrystal(-crystal);
        player->ModifyCrystal(std::min(crystal, std::max(player->GetMaxCrystal() - player->GetCrystal(), 0)));
    }
}

void BattleFrame::FinishingAttack() {
    if (!IsShow()) return;
    CheckBattle(true);
    UpdateRob();
    // The battle has ended by itself; nobody else ends it now.
    if (m_status == BattleRuns) m_status = BattleFinishes;
}

void BattleFrame::SetDamageStar(uint8_t percent, uint8_t stars) {
    if (!IsShow()) return;
    m_damageLabel->SetText(formatText("%d%%", percent));
    for (int star = m_stars + 1; star <= stars; ++star)
        if (D_Control* bright = optional(formatText("CanvasDamage.CanvasStar.ImageStar_%d", star)))
            _starStarPlay(bright);
    m_percent = percent;
    m_stars = std::max(m_stars, stars);
}

void BattleFrame::_starStarPlay(D_Control* star) {
    star->stopActions();
    star->setVisible(true);
    star->setScale(2);
    star->run(ScaleBy::create(0.3f, 0.5f));
    if (auto* image = dynamic_cast<D_Image*>(star)) {
        image->setOpacity(0);
        image->run(FadeIn::create(0.2f));
    }
}
