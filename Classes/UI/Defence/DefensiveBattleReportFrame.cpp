#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Defence/DefendsiveBattleWatchFrame.h"
#include "Classes/UI/Defence/DefensiveBattleFrame.h"
#include "Classes/UI/Defence/NightRewards.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextAgain = 34552, TextMissed = 37202 };

}  // namespace

void DefensiveBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    m_gains.attach(this, {.button = "BtnHeroAddExp",
                          .picture = "BtnHeroAddExp.ImageHeroAddExp",
                          .panel = "AddHeroExpDetail",
                          .list = "AddHeroExpDetail.AddExpHeroListBox",
                          .shade = "ShadeBgCanvs"});
    for (const char* exit : {"BtnReturnHome", "FailBtnCavas.FailBtnReturnHome", "CleanCanvs.ExitBtn"})
        onClick(exit, [this] { leave(); });
    onClick("FailBtnCavas.BtnStrong", [this] { leave(true); });
    onClick("CleanCanvs.CleanBtn", [this] { _cleanInstance(); });
}

void DefensiveBattleReportFrame::_setText() {
    BaseFrame::_setText();
    for (const char* exit : {"BtnReturnHome", "FailBtnCavas.FailBtnReturnHome", "CleanCanvs.ExitBtn"})
        setText(std::string(exit) + ".Label", Texts::Leave);
    setText("FailBtnCavas.BtnStrong.Label", Texts::GetBetter);
    setText("CleanCanvs.CleanBtn.Label", TextAgain);
}

void DefensiveBattleReportFrame::Show(Mode mode, const std::map<int, int>& found) {
    m_mode = mode;
    m_rewards.clear();
    for (int kind : {NightExperience, NightCoins, NightDew, NightKeepsakes})
        if (const auto amount = found.find(kind); amount != found.end()) m_rewards.insert(*amount);
    openOrUpdate();
}

void DefensiveBattleReportFrame::_initData() {
    BaseFrame::_initData();
    const bool lost = m_mode == Lost;
    BattleFinale::show(m_result, get<D_Canvas>("ResultCanvas"),
                       {.won = !lost, .light = BattleFinale::NightLight}, true);
    if (const auto* level = defenceTables().GetDefensiveBattleInfoByBattleID(playerDefence->battle))
        setText("Pane.LabelHeld",
                nameAndCount(GetTextInfo(Texts::NightsHeld), playerDefence->battle - level->BeginID + !lost,
                             Defence::NightsALevel));
    showOwnLosses(get<D_Canvas>("Pane.Losses"), m_mode == Swept);
    show("Pane.LabelHeld", m_mode != Swept);
    show("FailBtnCavas", lost);
    show("BtnReturnHome", m_mode == Won);
    show("CleanCanvs", m_mode == Swept);
    initReward();
    m_gains.close();
    m_gains.set(GetMainPlayer()->defensiveHeroExp);
    const int experience = m_rewards[NightExperience];
    const int bonus = experience > 0 ? Player_Pet::Instance()->percent(PetsBattleExp) : 0;
    m_gains.show(experience, bonus);
    m_gains.arrangeExits({"FailBtnCavas", "BtnReturnHome", "CleanCanvs"});
    show("Pane.CanvasExp", experience > 0);
    setText("Pane.CanvasExp.LabelNum", formatText(GetTextInfo(Texts::Experience), amountText(experience)));
    setText("Pane.CanvasExp.LabelNumAdd", formatText("(+%d%%)", bonus));
    show("Pane.CanvasExp.LabelNumAdd", bonus > 0);
    BattleFinale::gather(
        get<D_Canvas>("ResultCanvas"), get<D_Canvas>("Pane"),
        {get("BtnReturnHome"), get("FailBtnCavas"), get("CleanCanvs"), get("BtnHeroAddExp")});
    PlayFestivalItemEffect(get("Pane.CanvasBox1.CanvasReward"));
    limitedPacks->holdPopUp();
}

void DefensiveBattleReportFrame::initReward() {
    constexpr int slots = 4;
    const bool lost = m_mode == Lost;
    auto* cells = get<D_Canvas>("Pane.CanvasBox1.CanvasReward");
    int slot = 0;
    const auto add = [&](int kind, int id, int amount, bool isMissed) {
        if (slot == slots) return;
        auto* cell = cells->Find<D_Canvas>(formatText("TypeResInfo%d", slot++));
        showNightReward(cell, kind, id, amount, this);
        cell->SetGray(isMissed);
    };
    for (auto [kind, amount] : m_rewards)
        if (kind != NightExperience && amount > 0) add(kind, 0, amount, false);
    // The server's answer doesn't list the level's items, so they are added here. After a defeat, the rewards
    // that the player has missed are shown in grey.
    bool misses = false;
    for (const Goods& more : Defence::rewards(Defence::firstNightOf(playerDefence->battle))) {
        const bool isMissed = lost && more.type != NightExperience && !m_rewards[more.type];
        if (isMissed || (!lost && more.type == NightThings)) add(more.type, more.id, more.amount, isMissed);
        misses |= isMissed;
    }
    setText("Pane.LabelMissed", misses ? GetTextInfo(TextMissed) : "");
    for (int empty = slot; empty < slots; ++empty) cells->Show(formatText("TypeResInfo%d", empty), false);
    centerRewards(cells);
    show("Pane.CanvasBox1", slot);
}

// Shows what a sweep has brought.
void DefensiveBattleReportFrame::ShowInstanceCleanInfo(const MSG_RESP_INSTANCE_CLEAN& m) {
    std::map<int, int> sums;
    for (const auto& reward : m.rewards) sums[reward.kind] += reward.amount;
    GameFrame::Instance()->Close();
    Screens::close("DefensiveBattleFrame", false);
    Screens::close("CleanHeroSetting", false);
    Show(Swept, sums);
}

void DefensiveBattleReportFrame::Close(bool animated) {
    if (!IsShow()) return;
    StopFestivalRewardEffect();
    m_result.stop();
    m_gains.close();
    BaseFrame::Close(animated);
}

// --- Leaving

void DefensiveBattleReportFrame::leave(bool stronger) {
    const bool swept = GameLogic::Instance()->GetState() == StateMainCity;
    Close();
    if (swept) {
        GameFrame::Instance()->ShowFrame();
        BattleReportFrame::_playBackground();
    } else {
        DefendsiveBattleWatchFrame::Instance()->ReturnHome();
    }
    if (stronger) return BattleFinale::openAdvice();
    Screens::show("DefensiveBattleFrame");
}

void DefensiveBattleReportFrame::_cleanInstance() {
    DefensiveBattleFrame* entry = DefensiveBattleFrame::Instance();
    const T_DefensiveBattleInfo* level =
        defenceTables().GetDefensiveBattleInfoByBattleID(playerDefence->battle);
    if (entry->isWaiting() || !level) return;
    if (GetMainPlayer()->defensiveAttempts > 0) return entry->requestClean(level->BeginID);
    Close();
    GameFrame::Instance()->ShowFrame();
    if (!playerItemUse->CanUseItem(DefenceTicket)) return Screens::show("DefensiveBattleFrame");
    CleanHeroSetting::Instance()->setStage(SweepsDefence, level->BeginID);
    FunctionHelp::WantToDo(HelpUseItem, CleanHeroSetting::TicketAndSweep, nullptr);
}
