#include "Classes/UI/GuildBoss/ConsortiaBossFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/GuildBoss/BossHeroSetting.h"
#include "Classes/UI/GuildBoss/BossTimingFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextReward = 1402,
    TextTooPoor = 34274,
    TextNobodyGoes = 34530,
    TextEveryDay = 34628,
    TextSingles = 34714,
    TextPairs = 34715,
    TextDoneToday = 34719,
    TextFightsNow = 34723,
    TextResting = 34726,
    TextNotAllowed = 36149,
    TextNotWon = 36166,
    TextNobody = 44035,
    TextWakeOne = 992540,
    TextBeatenBy = 992541,
    TextTomorrow = 992542
};

constexpr size_t HeroesInRow = 2;  // pictures of heroes for which a row has room

// Returns the number, from 0, of the tab and the list for a type of boss.
int tabOf(int type) { return type - GuildBoss::Single; }

// `type`: a `T_ConsortiaBoss::Reward`.
const char* rewardPicture(uint8_t type) {
    return type == T_ConsortiaBoss::InRibbons ? "ui/res/main/main_honor.png" : "ui/res/itemshop/exploit.png";
}

GuildBoss& model() { return *playerGuildBoss; }

// Whether members are fighting this boss now.
bool isFought(const T_ConsortiaBoss& boss) {
    return model().info().boss == boss.ID && model().state() == GuildBoss::Fights;
}
// Whether this boss was the last one who came, and the fight against him has ended today.
bool isOver(const T_ConsortiaBoss& boss) {
    return model().info().boss == boss.ID && model().state() != GuildBoss::Fights &&
           model().isDone(boss.Type);
}

}  // namespace

// --- The window

void ConsortiaBossFrame::Show(FormBase* caller) {
    m_caller = caller;
    Show();
}

void ConsortiaBossFrame::Show() {
    FormBase::Show();
    StepManager::Instance()->CheckGuideByFormShow(Guide::ConsortiaBoss);
}

void ConsortiaBossFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (IsShow()) DoRequestConsortiaBossInfo();
}

void ConsortiaBossFrame::_initUI() {
    FormBase::_initUI();
    for (int i = 0; i < GuildBoss::Types; ++i) find(m_ladders[i], formatText("BossListBox_%d", i + 1));
    find(m_ranks, "CanvasButtom_Right.RankListBox");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) {
        m_description.hide();
        choose(tab);
    });
    m_description.attach(this, "BossInfoCanvas", "InfoShade");
    m_text.attach(m_description.canvas(), {.label = "CommentLabel", .text = "CommentScrollLab"});
    onClick("CanvasSetting", [this] { BossHeroSetting::Instance()->Show(LocalGuildBoss, this); });
    onClick("BackImg", [this] { closeToCaller(); });
}

void ConsortiaBossFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(0, TextSingles);
    m_tabs.setText(1, TextPairs);
    setText("CanvasSetting.Label", Texts::Lineup);
}

void ConsortiaBossFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    m_description.hide();
    m_rows.clear();
    for (int type : {GuildBoss::Single, GuildBoss::Pair}) buildLadder(type);
    const T_ConsortiaBoss* boss = model().state() == GuildBoss::Fights ? model().boss() : nullptr;
    InitConsortiaBossInfo();
    choose(boss ? tabOf(boss->Type) : 0);
    DoRequestConsortiaBossInfo();
}

// Requests the state of the bosses. Until it arrives, the buttons are disabled, since the old state may be
// wrong.
void ConsortiaBossFrame::DoRequestConsortiaBossInfo() {
    for (const Row& row : m_rows)
        for (const char* button : {"CanvasOpen", "CanvasTime.CanvasEnter"})
            row.item->Find(button)->SetTouchEnable(false);
    RequestConsortiaBossInfo();
}

void ConsortiaBossFrame::choose(int tab) {
    m_tabs.select(tab);
    constexpr TabLook withStatus{.upperLabel = 64, .lowerLabel = 90};
    for (int i = 0; i < GuildBoss::Types; ++i) {
        const bool hasStatus = m_tabs.tab(i)->Find("Label_1")->isVisible();
        showTab(m_tabs.tab(i), i == tab, hasStatus ? withStatus : TabLook());
        m_ladders[i]->setVisible(i == tab);
    }
    const T_ConsortiaBoss* boss = model().boss();
    show("CanvasButtom_Right", boss && tabOf(boss->Type) == tab);
    show("NobodyCanvas", !boss);
}

// --- The lists of bosses

void ConsortiaBossFrame::buildLadder(int type) {
    D_ListBox* list = m_ladders[tabOf(type)];
    list->RemoveAll();
    int position = 0;
    for (const T_ConsortiaBoss& boss : guildTables().guildBosses())
        if (boss.Type == type) addRow(list->Append()->Find<D_Canvas>("ItemCanvas"), boss, ++position);
}

void ConsortiaBossFrame::addRow(D_Canvas* item, const T_ConsortiaBoss& boss, int position) {
    // The last background is used for all further rows, too.
    constexpr const char* grounds[] = {"green", "blue", "purple", "org"};
    const size_t ground = std::min(size_t(position), std::size(grounds)) - 1;
    item->SetPicture("InfoBkg", formatText("ui/res/hero/hero_bk_%s.png", grounds[ground]));
    item->SetText("NameLabel", uint32_t(boss.NameID));
    item->SetText("LvlLabel", formatText("%d/%d", position, guildTables().GetConsortiaBossCount(boss.Type)));
    for (size_t i = 0; i < HeroesInRow; ++i) {
        const std::string hero = formatText("Hero%d", int(i) + 1);
        item->Show(hero, i < boss.heroes.size());
        if (i >= boss.heroes.size()) continue;
        item->SetPicture(hero, boss.heroes[i].ImageIcon);
        PlayBreathingAnim(item->Find(hero));
    }
    item->SetText("CanvasOpen.NumLabel", std::to_string(boss.CostMoney));
    item->SetText("CanvasReward.RewardLabel", TextReward);
    item->SetPicture("CanvasReward.Img", rewardPicture(boss.RewardType));
    item->SetText("CanvasReward.NumLabel",  // the reward for the first rank
                  boss.RankHonor.empty() ? "" : std::to_string(boss.RankHonor.front()));
    item->SetText("CanvasSetTime.TimeTipLabel", TextEveryDay);
    onTap(item->Find("CanvasOpen"), this, [this, &boss] { open(boss); });
    onTap(item->Find("CanvasTime.CanvasEnter"), this, [this, &boss] { enter(boss); });
    onTap(item->Find("CanvasSetTime"), this, [this, &boss] { plan(boss); });
    onTap(item->Find("InfoImg"), this, [this, &boss] { describe(boss); });
    m_rows.push_back({&boss, item});
}

void ConsortiaBossFrame::InitConsortiaBossInfo() {
    if (!IsShow()) return;
    for (const Row& row : m_rows) showRow(row);
    const T_ConsortiaBoss* fought = model().state() == GuildBoss::Fights ? model().boss() : nullptr;
    setText("NobodyCanvas.Label", GuildBoss::mayDecide() ? TextWakeOne : TextNobody);
    for (int type : {GuildBoss::Single, GuildBoss::Pair}) {
        const bool fights = fought && fought->Type == type;
        const std::string status = formatText("CanvasTab_%d.Label_1", type);
        show(status, fights || model().isDone(type));
        setText(status, fights ? TextFightsNow : TextDoneToday);
    }
    for (const Row& row : m_rows) {
        if (!fought || row.boss != fought) continue;
        D_ListBox* list = m_ladders[tabOf(fought->Type)];
        scrollTo(list, list->GetItemPos(row.item->GetCanvas()));
    }
    showRanks();
    choose(m_tabs.selected());
}

// "Beaten", with the name of the member who has done the most damage.
std::string ConsortiaBossFrame::beatenBy() {
    const MSG_RESP_CONSORTIABOSSINFOEX& info = model().info();
    if (!info.rankCount) return GetTextInfo(Texts::Beaten);
    return formatText(GetTextInfo(TextBeatenBy), text(info.ranks[0].name));
}

// Shows one boss: whether he can be woken, is planned, is being fought, or how the fight has ended.
void ConsortiaBossFrame::showRow(const Row& row) {
    const T_ConsortiaBoss& boss = *row.boss;
    const bool fights = isFought(boss), over = isOver(boss);
    const bool allowed = GuildBoss::isLevelHighEnough(boss);
    const bool onlyTomorrow = allowed && model().isDone(boss.Type);
    row.item->Show("CanvasTime", fights);
    row.item->Find("CanvasTime.CanvasEnter")->SetTouchEnable(true);
    row.item->Show("CanvasSetTime", !Guild::record().bossOpen && model().planned(boss.Type) == boss.ID);

    // Also shown if a boss has been fought today, since the same button sets the time at which he comes.
    const bool mayOpen = !model().planned(boss.Type) && model().state() != GuildBoss::Fights;
    row.item->Show("CanvasOpen", mayOpen && (GuildBoss::mayDecide() || !allowed));
    row.item->Find("CanvasOpen")->SetTouchEnable(true);
    row.item->Find("CanvasOpen")->SetGray(!allowed || onlyTomorrow);
    for (const char* price : {"CanvasOpen.ProduceImage", "CanvasOpen.NumLabel"})
        row.item->Show(price, allowed && !onlyTomorrow);
    const T_ConsortiaLevelInfo* level = guildTables().GetConsortiaLvlInfo(boss.Level);
    row.item->Show("CanvasOpen.TipLabel", !allowed || onlyTomorrow);
    row.item->SetText("CanvasOpen.TipLabel",
                      onlyTomorrow ? TextTomorrow : uint32_t(level ? level->NameID : 0));

    row.item->Show("ResultLabel", over);
    row.item->SetText("ResultLabel", model().health() ? GetTextInfo(TextNotWon) : beatenBy());
    row.item->Show("CanvasReward", !fights && !over);
    for (size_t i = 0; i < boss.heroes.size() && i < HeroesInRow; ++i)
        row.item->Find<D_Image>(formatText("Hero%d", int(i) + 1))->SetGray(fights && !model().healthOf(i));
    if (fights) {
        auto* health = row.item->Find<D_Progress>("CanvasTime.HpPro");
        health->SetMaximum(std::max(boss.HP, 1));
        health->SetContentValue(int(std::min<int64_t>(model().health(), boss.HP)));
        row.item->SetText("CanvasTime.HpLabel", formatText("%d/%d", int(model().health()), boss.HP));
    }
    showTimes(row);
}

void ConsortiaBossFrame::showTimes(const Row& row) {
    const T_ConsortiaBoss& boss = *row.boss;
    const bool canStillCome = model().state() != GuildBoss::Fights && !model().isDone(boss.Type);
    row.item->Show("BattleTime", isFought(boss) || isOver(boss) || canStillCome);
    int64_t time = boss.Time;
    if (isOver(boss)) time = GuildBoss::untilTomorrow();
    if (isFought(boss)) time = model().fightLeft();
    row.item->SetText("BattleTime.TimeLabel", FormateTimeTrim(time));
    const int64_t rest = model().restLeft();
    row.item->SetText("CanvasTime.CanvasEnter.Label",
                      rest > 0 ? FormateTimeTrim(rest) : GetTextInfo(Texts::Fight));
    const bool startsSoon = model().isPlannedNow(boss.Type);
    row.item->SetText("CanvasSetTime.TimeLabel", startsSoon ? FormateTimeTrim(model().openingRest(boss.Type))
                                                            : GuildBoss::slotText(model().slot(boss.Type)));
    row.item->Find("CanvasSetTime")->SetGray(startsSoon);
}

void ConsortiaBossFrame::Update() {
    if (!IsShow()) return;
    for (const Row& row : m_rows) showTimes(row);
}

void ConsortiaBossFrame::describe(const T_ConsortiaBoss& boss) {
    m_description.canvas()->SetText("TitleLabel", uint32_t(boss.NameID));
    m_text.SetText(GetTextInfo(uint32_t(boss.TextId)));
    m_description.show();
}

// --- Ranking by damage

// A member who hasn't hit the boss has no rank.
static void showPlace(D_Canvas* row, const RankRow& rank) {
    showRank(row, rank);
    if (!rank.points) row->SetText("RankLabel", "–");
}

void ConsortiaBossFrame::showRanks() {
    m_ranks->RemoveAll();
    const MSG_RESP_CONSORTIABOSSINFOEX& info = model().info();
    const int64_t me = GetMainPlayer()->GetUserId();
    const auto ranks = Message::entries(info.ranks, info.rankCount);
    m_places.clear();
    const auto add = [this](const RankRow& rank) {
        auto* row = m_ranks->Append()->Find<D_Canvas>("ItemCanvas");
        showPlace(row, rank);
        row->Show("RewardCanvas", false);
        m_places.push_back(size_t(rank.rank) - 1);
    };
    // The player's own row is the first, and isn't repeated below.
    const auto own = std::ranges::find(ranks, me, [](const GuildBossRank& rank) { return rank.userId; });
    add({.rank = int(own - ranks.begin()) + 1,
         .name = GetMainPlayer()->GetName(),
         .points = own == ranks.end() ? 0 : own->damage,
         .isOwn = true});
    for (size_t i = 0; i < ranks.size(); ++i)
        if (ranks[i].userId != me)
            add({.rank = int(i) + 1, .name = text(ranks[i].name), .points = ranks[i].damage});
}

void ConsortiaBossFrame::UpdateBossSelfInfo(const MSG_RESP_CONSORTIABOSSINFO_SELF& m) {
    if (!IsShow() || !m_ranks->Count()) return;
    constexpr int ownRow = 0;
    showPlace(m_ranks->Data(ownRow)->Find<D_Canvas>("ItemCanvas"),
              {.rank = m.rank + 1, .name = GetMainPlayer()->GetName(), .points = m.damage, .isOwn = true});
    const auto rewards = Message::entries(m.rewards, m.count);
    for (int i = 0; i < m_ranks->Count(); ++i) {
        const size_t place = m_places[size_t(i)];
        uint32_t reward = place < rewards.size() ? rewards[place] : 0;
        if (i == ownRow) reward = m.reward;
        auto* row = m_ranks->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->Show("RewardCanvas", reward > 0);
        row->SetPicture("RewardCanvas.Img", rewardPicture(m.rewardKind));
        row->SetText("RewardCanvas.LabelNum", std::to_string(reward));
    }
}

// --- Buttons

void ConsortiaBossFrame::open(const T_ConsortiaBoss& boss) {
    if (const uint32_t why = GuildBoss::refusal(boss)) return say(why);
    BossTimingFrame::Instance()->Show(OpenBossNow, boss.ID, this);
}

void ConsortiaBossFrame::plan(const T_ConsortiaBoss& boss) {
    if (!GuildBoss::mayDecide()) return say(TextNotAllowed);
    if (model().isPlannedNow(boss.Type)) return say(TextResting);
    BossTimingFrame::Instance()->Show(ChangeBossTime, boss.ID, this);
}

void ConsortiaBossFrame::enter(const T_ConsortiaBoss& boss) {
    if (GuildBoss::heroes().empty()) {
        say(TextNobodyGoes);
        return BossHeroSetting::Instance()->Show(LocalGuildBoss, this, [this, &boss] { enter(boss); });
    }
    const int64_t rest = model().restLeft();
    if (rest <= 0) return model().EnterConsortiaBoss(false);
    if (!boss.Pay) return;
    if (GetMainPlayer()->GetConsortiaWealth() < boss.Pay) return say(TextTooPoor);
    PayAlertFrame::Instance()->DoPay(PayOwnGuildWealth, boss.Pay, PayGuildBoss, {rest}, this);
}
