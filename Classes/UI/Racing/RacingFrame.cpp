#include "Classes/UI/Racing/RacingFrame.h"

#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextFree = 31500,
    TextSeason = 34848,
    TextSeasonPlace = 34850,
    TextReward = 34851,
    TextPlace = 34852,
    TextWonNothing = 34853,
    TextHeld = 34854,
    TextTop = 36531,
    TextCousinOdo = 37239,
    TextMillersBoy = 37240,
    TextOldAgnes = 37241,
    TextTwoLeftShoes = 37242,
    TextPostman = 37243,
    TextWon = 60304,
    TextFell = 60305,
    TextLost = 60306,
    TextBeaten = 60307,
    TextNoTries = 60312,
    TextNoDefence = 60325,
    TextNoSquad = 60326,
    TextOwn = 117025
};

// The guide's practice rivals, with one hero each.
struct PracticeRival {
    uint32_t name;  // a text id
    uint16_t hero;  // the hero's kind
};
constexpr PracticeRival practiceRivals[] = {{TextCousinOdo, Burl},
                                            {TextMillersBoy, WispCaraway + 1},
                                            {TextOldAgnes, GrannyThistle},
                                            {TextTwoLeftShoes, MartaRye + 2},
                                            {TextPostman, FennRushlight + 2}};

void replaceByPracticeRivals(MSG_RESP_NEW_RACING_INFO& info) {
    static_assert(std::size(practiceRivals) <= std::extent_v<decltype(info.enemies)>);
    info.enemyCount = 0;
    for (const PracticeRival& rival : practiceRivals) {
        NewRacingEnemyInfo& enemy = info.enemies[info.enemyCount++];
        enemy = {.userId = info.enemyCount,
                 .rank = NewRacingEnemyInfo::Practice,
                 .face = rival.hero,
                 .count = 1,
                 .heroes = {{.hero = rival.hero, .level = 1, .cell = 1, .skillLevel = 1}}};
        setText(enemy.name, GetTextInfo(rival.name));
    }
}

std::string timeText(int64_t seconds) {
    constexpr bool roundUp = true;
    return FormateTime(seconds, FormateSeconds, roundUp);
}

// Returns the time, without seconds from an hour on, and also without minutes from a day on.
std::string seasonText(int64_t seconds) {
    constexpr int64_t day = 86'400, hour = 3'600;
    if (seconds >= day) return FormateTime(seconds, FormateHours);
    if (seconds >= hour) return FormateTime(seconds, FormateMinutes);
    return seconds > 0 ? timeText(seconds) : secondsText(0);
}

uint32_t textIdFor(const NewRacingReportInfo& report) {
    if (report.attacked) {
        if (!report.attackerWon) return TextLost;
        return report.change > 0 ? TextWon : TextWonNothing;
    }
    if (report.change < 0) return TextFell;
    return report.attackerWon ? TextBeaten : TextHeld;
}

std::string reportText(const NewRacingReportInfo& report) {
    const std::string ago = timeText(std::max(report.seconds, 1));
    // Only `TextWon` and `TextFell` contain the number of places.
    return formatText(GetTextInfo(textIdFor(report)), ago, text(report.name), std::abs(report.change));
}

}  // namespace

void RacingFrame::_initUI() {
    FormBase::_initUI();
    find(m_enemies, "CanvasMain.CanvasEnemy.ListBoxEnemy");
    onClick("CanvasMain.BtnHelp", [this] { EventHelpFrame::Instance()->Show(this, EventHelpRacing); });
    for (int tab : {TopNames, Reports})
        onClick(formatText("CanvasMain.CanvsTop.Tab_%d", tab), [this, tab] { _setFrameTab(tab); });
    onClick("CanvasMain.CanvasRight.RankImg", [] { Screens::show("RankFrame", {.tab = RankFrame::Racing}); });
    onClick("CanvasMain.CanvasRight.CanvasSet", [this] {
        Close();
        RacingSetting::Instance()->Show();
    });
    onClick("CanvasMain.CanvasRight.CanvasItem1.Img", &RacingFrame::_IconClick);
    onClick("CanvasMain.CanvasRight.CanvasHero", [this] { attack(); });
    onClick("CanvasMain.CanvasRight.CanvasTime.ImgAdd", [this] {
        if (GetMainPlayer()->racingNum < MostRaces) FunctionHelp::WantToDo(HelpUseItem, ContestTicket, this);
    });
    onClick("CanvasMain.RefreshCanvs", [this] {
        if (!GetMainPlayer()->CheckRacingTime(WithoutTelling)) return closeSinceItRests();
        AlertFrame::Instance()->Show(
            playerRacing->GetFreeRefreshRacing() ? AlertOtherRivals : AlertRivalsForSparks, {}, this);
    });
    m_reward.attach(this, "RewardInfoCanvs", "ShadeBg");
}

void RacingFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Races));
    setText("CanvasMain.CanvasEnemy.Empty.Label", TextNoDefence);
    setText("CanvasMain.CanvsTop.TabCanvas_2.Empty.Label", Texts::NobodyFought);
    const std::string right = "CanvasMain.CanvasRight.";
    setText(right + "CanvasHero.LabelTitle", Texts::Fight);
    setText(right + "CanvasSet.Label", Texts::Lineup);
    setText(right + "NoDefence", TextNoDefence);
    setText(right + "Label", TextOwn);
    setText("CanvasMain.CanvsTop.TabCanvas_1.Label", TextTop);
    setText("CanvasMain.LabelSeasonTimeTag", TextSeason);
    setText("RewardInfoCanvs.TitleLabel", TextReward);
    setText("RewardInfoCanvs.CanvasMain.Label_1", TextPlace);
    setText("RewardInfoCanvs.CanvasMain.Label_2", TextSeasonPlace);
}

void RacingFrame::Show() {
    m_opens.take();  // makes `isWaitedFor` true, so that the answer opens the window
    RequestRacingInfo(RacingInfo);
}

void RacingFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!m_opens.isTaken()) RequestRacingInfo(RacingInfo);
}

void RacingFrame::Show(const MSG_RESP_NEW_RACING_INFO& info) {
    m_opens.release();
    m_season = float(info.seasonLeft);
    m_recovers = float(info.recoversIn);
    openOrUpdate();
}

bool RacingFrame::hasDefence() {
    return std::ranges::any_of(RacingSetting::squad(RacingSetting::Defence), [](const Hero* hero) {
        return playerRacing->GetRacingHeroPetInfo(hero->GetHeroInfo()->Mark);
    });
}

void RacingFrame::_initData() {
    FormBase::_initData();
    const Player_Racing& racing = *playerRacing;
    const std::string right = "CanvasMain.CanvasRight.";
    showTopNames();
    if (const RacingEachPrize* prize = arenaTables().GetRacingEachPrize(racing.rank))
        setText(right + "CanvasItem1.LabelNum", formatText("%d–%d", prize->lost, prize->won));
    setText(right + "CanvasItem2.LabelNum", std::to_string(racing.rank));
    showRacesLeft();
    // Without rivals, their empty list already shows that the defence is missing.
    const bool listSaysSo = racing.info.enemyCount == 0;
    show(right + "CanvasSet.ImgStone", !hasDefence());
    show(right + "NoDefence", !hasDefence() && !listSaysSo);
    fillEnemies();
    fillReports();
    showRefresh();
    _setFrameTab(TopNames);
    m_reward.hide();
    if (racing.rewardWaits) ShowReward();
    Update(0);
}

void RacingFrame::showRacesLeft() {
    setText("CanvasMain.CanvasRight.CanvasHero.LabelNum",
            formatText("(%d/%d)", GetMainPlayer()->racingNum, MostRaces));
}

// --- Rivals

void RacingFrame::fillEnemies() {
    m_chosen = -1;
    enable("CanvasMain.CanvasRight.CanvasHero", false);
    MSG_RESP_NEW_RACING_INFO& info = playerRacing->info;
    m_listsPractice = StepManager::Instance()->IsRunning(Guide::Racing);
    if (m_listsPractice) replaceByPracticeRivals(info);  // until `Update` requests real rivals
    const auto enemies = Message::entries(info.enemies, info.enemyCount);
    m_enemies->Build(int(enemies.size()));
    show("CanvasMain.CanvasEnemy.Empty", enemies.empty());
    for (int i = 0; i < int(enemies.size()); ++i) {
        const NewRacingEnemyInfo& enemy = enemies[size_t(i)];
        const bool isRanked = enemy.rank > 0;
        auto* cell = m_enemies->Data(i)->Find<D_Canvas>("CanvasItem");
        const T_HeroInfo* face = heroTables().GetHeroInfo(enemy.face);
        cell->SetPicture("ImgHero", face ? face->Icon_s : "");
        cell->Show("ImageSelected", false);
        cell->Show("ImageSelected_1", false);
        cell->SetFinal(false);
        cell->SetText("LabelRank", isRanked ? std::to_string(enemy.rank) : "");
        cell->Show("CupImg", isRanked);
        cell->SetText("LabelName", text(enemy.name));
        onTap(cell, this, [this, i] { m_chosen == i ? attack() : choose(i); });
    }
}

void RacingFrame::choose(int row) {
    for (int i : {m_chosen, row}) {
        if (i < 0 || i >= m_enemies->Count()) continue;
        auto* cell = m_enemies->Data(i)->Find<D_Canvas>("CanvasItem");
        for (const char* part : {"ImageSelected", "ImageSelected_1"}) cell->Show(part, i == row);
        cell->SetFinal(i == row);  // the next tap on this rival begins the race
    }
    m_chosen = row;
    enable("CanvasMain.CanvasRight.CanvasHero", row >= 0);
}

void RacingFrame::attack() {
    const auto enemies = Message::entries(playerRacing->info.enemies, playerRacing->info.enemyCount);
    if (m_chosen < 0 || m_chosen >= int(enemies.size()) || m_opens.isTaken()) return;
    if (!GetMainPlayer()->CheckRacingTime(WithoutTelling)) return closeSinceItRests();
    if (GetMainPlayer()->racingNum <= 0) return say(TextNoTries);
    if (RacingSetting::squad(RacingSetting::Attack).empty()) {
        say(TextNoSquad);
        Close();
        return RacingSetting::Instance()->Show();
    }
    RequestRacingBattle(enemies[size_t(m_chosen)].userId);
}

void RacingFrame::closeSinceItRests() {
    Close();
    AlertFrame::Instance()->Show(AlertContestRests);
}

void RacingFrame::BattleGuide() {
    choose(0);
    const MSG_RESP_NEW_RACING_BATTLE granted{.result = MSG_RESP_NEW_RACING_BATTLE::Granted,
                                             .enemy = playerRacing->info.enemies[0].userId};
    Messages::dispatch(Message(granted));
}

void RacingFrame::showRefresh() {
    const int price = arenaTables().GetRacingConfig().PayRefreshPrice;
    const bool free = playerRacing->GetFreeRefreshRacing() > 0;
    const bool canPay = free || GetMainPlayer()->GetCredit() >= price;
    const std::string button = "CanvasMain.RefreshCanvs";
    enable(button, canPay);
    show(button + ".CashImg", !free);
    show(button + ".CashLabel", !free);
    show(button + ".CashFreeLabel", free);
    setText(button + ".CashLabel", std::to_string(price));
    setText(button + ".CashFreeLabel", TextFree);
    get<D_Label>(button + ".CashLabel")->SetColor(canPay ? White : Red);
}

void RacingFrame::RefreshEnemy() {
    if (!m_opens.take()) return;
    const bool free = playerRacing->GetFreeRefreshRacing() > 0;
    if (free) --playerRacing->info.freeRefreshes;
    RequestRacingInfo(free ? RacingFreeRefresh : RacingPaidRefresh);
}

// --- The best players, and reports of races

void RacingFrame::showTopNames() {
    constexpr int places = 3;
    const MSG_RESP_FRONT_RANK* best = playerRacing->GetFrontRank(FrontRacing);
    for (int i = 0; i < places; ++i)
        setText(formatText("CanvasMain.CanvsTop.TabCanvas_1.Name_%d", i + 1),
                best && i < best->count ? text(best->entries[i].name) : GetTextInfo(Texts::NobodyYet));
}

void RacingFrame::_setFrameTab(int tab) {
    for (int i : {TopNames, Reports}) {
        const std::string button = formatText("CanvasMain.CanvsTop.Tab_%d", i);
        setPicture(button, formatText("ui/res/racing/tab%d%s.png", i, i == tab ? "_s" : ""));
        get(button)->SetTouchEnable(i != tab);
        show(formatText("CanvasMain.CanvsTop.TabCanvas_%d", i), i == tab);
    }
}

void RacingFrame::fillReports() {
    const bool canReplay = GetMainPlayer()->GetRoleInfo().flags & ReplaysRaces;
    const auto reports = Message::entries(playerRacing->info.reports, playerRacing->info.reportCount);
    auto* list = get<D_ListBox>("CanvasMain.CanvsTop.TabCanvas_2.ListBoxReport");
    list->Build(int(reports.size()));
    show("CanvasMain.CanvsTop.TabCanvas_2.Empty", reports.empty());
    for (int i = 0; i < int(reports.size()); ++i) {
        const NewRacingReportInfo& report = reports[reports.size() - 1 - size_t(i)];  // the newest first
        auto* cell = list->Data(i)->Find<D_Canvas>("CanvasItem");
        cell->SetText("LabelContent", reportText(report));
        cell->Enable("ImgPlay", canReplay);
        if (canReplay) onTap(cell->Find("ImgPlay"), this, [this, report] { replay(report); });
    }
}

void RacingFrame::replay(const NewRacingReportInfo& report) {
    constexpr int backSeconds = 6;
    m_report = report;
    InterludeFrame::Instance()->PlayStart(backSeconds, this);
    Interlude::whenCovered([this] { Close(); });
    VideoFileManager::Instance()->RequestDownload(report.video, VideoOfRacing);
}

void RacingFrame::ReplayBack(int result) {
    if (result == NoReplay) {
        InterludeFrame::Instance()->PlayEnd();
        ShowFrame();
        return say(Texts::NoReplay);
    }
    ArenaFrame::Instance()->BattleEnd(m_report.won(), ownCampInReport());
}

// --- Rewards

void RacingFrame::ShowReward() {
    if (!IsShow()) return;
    const MSG_RESP_NEW_RACING_REWARD_INFO& m = playerRacing->reward;
    playerRacing->rewardWaits = false;
    m_reward.show();
    setText("RewardInfoCanvs.CanvasMain.Item_1.Num", std::to_string(m.rank));
    int ribbons = 0, receipts = 0;
    for (const RacingReward* reward :
         {arenaTables().GetRacingSeasonAward(m.seasonRank), arenaTables().GetRacingAward(m.rank)}) {
        if (!reward) continue;
        for (const RacingRewardItem& item : reward->items) {
            if (item.id == RacingRewardItem::Ribbons) ribbons += item.count;
            if (item.id == RacingRewardItem::Receipts) receipts += item.count;
        }
    }
    setText("RewardInfoCanvs.CanvasMain.Reward_1.Num", std::to_string(ribbons));
    setText("RewardInfoCanvs.CanvasMain.Reward_2.Num", std::to_string(receipts));
}

// --- Time

void RacingFrame::Update(float seconds) {
    if (!IsShow()) return;
    // When the guide has ended, requests real rivals in place of its practice rivals.
    if (m_listsPractice && !StepManager::Instance()->IsRunning(Guide::Racing)) {
        m_listsPractice = false;
        RequestRacingInfo(RacingInfo);
    }
    m_season = std::max(m_season - seconds, 0.f);
    m_recovers = std::max(m_recovers - seconds, 0.f);
    setText("CanvasMain.LabelSeasonTime", seasonText(int64_t(m_season)));
    const bool hasAllRaces = GetMainPlayer()->racingNum >= MostRaces;
    setText("CanvasMain.CanvasRight.CanvasTime.LabelTime",
            hasAllRaces ? GetTextInfo(Texts::Rested) : timeText(int64_t(m_recovers)));
    showTicket();
}

void RacingFrame::showTicket() {
    const bool canUseOne = GetMainPlayer()->racingNum < MostRaces && playerRacing->info.mayUseTicket &&
                           playerItemUse->CanUseItem(ContestTicket) > 0;
    enable("CanvasMain.CanvasRight.CanvasTime.ImgAdd", canUseOne);
    // If the player can't use a ticket any more, closes the question about it.
    if (!canUseOne) playerItemUse->CloseUseItemAlertFrame(ContestTicket);
}

void RacingFrame::UpdateRacingNum(const MSG_RESP_NEW_RACING_ADD_NUM& m) {
    if (!IsShow()) return;
    m_recovers = float(m.recoversIn);
    showRacesLeft();
    Update(0);
}

void RacingFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    City::refreshBar();
}
