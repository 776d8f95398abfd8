#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"

#include <vector>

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

// The buttons that lead back to the screen of the nights, after a victory, a defeat and a sweep.
constexpr const char* Exits[] = {"BtnReturnHome", "FailBtnCavas.FailBtnReturnHome", "CleanCanvs.ExitBtn"};

}  // namespace

void DefensiveBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    m_gains.attach(this, {.button = "BtnHeroAddExp",
                          .picture = "BtnHeroAddExp.ImageHeroAddExp",
                          .panel = "AddHeroExpDetail",
                          .list = "AddHeroExpDetail.AddExpHeroListBox",
                          .shade = "ShadeBgCanvs"});
    for (const char* exit : Exits)
        onClick(exit, [this] {
            goHome();
            Screens::show("DefensiveBattleFrame");
        });
    onClick("FailBtnCavas.BtnStrong", [this] {
        goHome();
        BattleFinale::openAdvice();
    });
    onClick("CleanCanvs.CleanBtn", [this] { _cleanInstance(); });
}

void DefensiveBattleReportFrame::_setText() {
    BaseFrame::_setText();
    for (const std::string exit : Exits) setText(exit + ".Label", Texts::Leave);
    setText("FailBtnCavas.BtnStrong.Label", Texts::GetBetter);
    setText("CleanCanvs.CleanBtn.Label", TextAgain);
}

void DefensiveBattleReportFrame::Show(Mode mode, const std::map<int, int>& found) {
    m_mode = mode;
    m_found.clear();
    for (int kind : {NightExperience, NightCoins, NightDew, NightKeepsakes})
        if (const auto amount = found.find(kind); amount != found.end()) m_found.insert(*amount);
    openOrUpdate();
}

void DefensiveBattleReportFrame::ShowInstanceCleanInfo(const MSG_RESP_INSTANCE_CLEAN& m) {
    std::map<int, int> sums;
    for (const auto& reward : m.rewards) sums[reward.kind] += reward.amount;
    GameFrame::Instance()->Close();
    Screens::close("DefensiveBattleFrame");
    Screens::close("CleanHeroSetting");
    Show(Swept, sums);
}

int DefensiveBattleReportFrame::amountOf(int kind) const {
    const auto amount = m_found.find(kind);
    return amount == m_found.end() ? 0 : amount->second;
}

void DefensiveBattleReportFrame::_initData() {
    BaseFrame::_initData();
    const bool lost = m_mode == Lost;
    BattleFinale::show(m_finale, get<D_Canvas>("ResultCanvas"),
                       {.won = !lost, .light = BattleFinale::NightLight});
    const uint16_t night = playerDefence->currentNight;
    if (const auto* level = defenceTables().GetDefensiveBattleInfoByBattleID(night)) {
        const int held = night - level->BeginID + (lost ? 0 : 1);
        setText("Pane.LabelHeld", nameAndCount(GetTextInfo(Texts::NightsHeld), held, Defence::NightsALevel));
    }
    showOwnLosses(get<D_Canvas>("Pane.Losses"), m_mode == Swept);
    show("Pane.LabelHeld", m_mode != Swept);
    show("FailBtnCavas", lost);
    show("BtnReturnHome", m_mode == Won);
    show("CleanCanvs", m_mode == Swept);
    initReward();
    showExperience();
    BattleFinale::gather(
        get<D_Canvas>("ResultCanvas"), get<D_Canvas>("Pane"),
        {get("BtnReturnHome"), get("FailBtnCavas"), get("CleanCanvs"), get("BtnHeroAddExp")});
    PlayFestivalItemEffect(get("Pane.CanvasBox1.CanvasReward"));
    limitedPacks->holdPopUp();
}

void DefensiveBattleReportFrame::showExperience() {
    const int experience = amountOf(NightExperience);
    const int bonus = experience > 0 ? Player_Pet::Instance()->percent(PetsBattleExp) : 0;
    m_gains.close();
    m_gains.set(player().defensiveHeroExp);
    m_gains.show(experience, bonus);
    m_gains.arrangeExits({"FailBtnCavas", "BtnReturnHome", "CleanCanvs"});
    show("Pane.CanvasExp", experience > 0);
    setText("Pane.CanvasExp.LabelNum", formatText(GetTextInfo(Texts::Experience), amountText(experience)));
    setText("Pane.CanvasExp.LabelNumAdd", formatText("(+%d%%)", bonus));
    show("Pane.CanvasExp.LabelNumAdd", bonus > 0);
}

void DefensiveBattleReportFrame::initReward() {
    std::vector<Goods> found, missed;
    for (auto [kind, amount] : m_found)
        if (kind != NightExperience && amount > 0) found.push_back({.type = kind, .amount = amount});
    for (const Goods& reward : Defence::rewards(Defence::firstNightOf(playerDefence->currentNight))) {
        if (m_mode == Lost) {
            if (reward.type != NightExperience && !amountOf(reward.type)) missed.push_back(reward);
        } else if (reward.type == NightThings) {
            found.push_back(reward);  // the server's answer doesn't list the level's items
        }
    }
    constexpr int cellCount = 4;
    auto* cells = get<D_Canvas>("Pane.CanvasBox1.CanvasReward");
    int next = 0;
    const auto fill = [&](const std::vector<Goods>& rewards, bool isGrey) {
        for (const Goods& reward : rewards) {
            if (next == cellCount) return;
            auto* cell = cells->Find<D_Canvas>(formatText("TypeResInfo%d", next++));
            showNightReward(cell, reward, this);
            cell->SetGray(isGrey);
        }
    };
    constexpr bool grey = true;
    fill(found, !grey);
    fill(missed, grey);
    setText("Pane.LabelMissed", missed.empty() ? "" : GetTextInfo(TextMissed));
    for (int empty = next; empty < cellCount; ++empty) cells->Show(formatText("TypeResInfo%d", empty), false);
    centerRewards(cells);
    show("Pane.CanvasBox1", next > 0);
}

void DefensiveBattleReportFrame::Close(bool animated) {
    if (!IsShow()) return;
    StopFestivalRewardEffect();
    m_finale.stop();
    m_gains.close();
    BaseFrame::Close(animated);
}

// --- Leaving

// Closes the report. After a sweep, the player is in his town already.
void DefensiveBattleReportFrame::goHome() {
    const bool isHome = GameLogic::Instance()->GetState() == StateMainCity;
    Close();
    if (isHome) {
        GameFrame::Instance()->ShowFrame();
        BattleReportFrame::_playBackground();
    } else {
        DefendsiveBattleWatchFrame::Instance()->ReturnHome();
    }
}

void DefensiveBattleReportFrame::_cleanInstance() {
    DefensiveBattleFrame* nights = DefensiveBattleFrame::Instance();
    const T_DefensiveBattleInfo* level =
        defenceTables().GetDefensiveBattleInfoByBattleID(playerDefence->currentNight);
    if (nights->isWaiting() || !level) return;
    if (player().defensiveAttempts > 0) return nights->requestClean(level->BeginID);
    goHome();
    if (!playerItemUse->CanUseItem(DefenceTicket)) return Screens::show("DefensiveBattleFrame");
    // Offers to use a ticket; `CleanHeroSetting` then sweeps this level.
    CleanHeroSetting::Instance()->setStage(SweepsDefence, level->BeginID);
    FunctionHelp::WantToDo(HelpUseItem, CleanHeroSetting::TicketAndSweep, nullptr);
}
