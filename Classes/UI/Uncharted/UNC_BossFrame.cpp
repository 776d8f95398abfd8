#include "Classes/UI/Uncharted/UNC_BossFrame.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedBattles.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/GuildBoss/ProtectorSign.h"
#include "Classes/UI/Uncharted/SeasonRewards.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextReward = 122008, TextGroup = 122025, TextGroups = 122027, TextTaken = 122035 };
constexpr engine::Color3 Pale{219, 215, 178};  // labels of the groups that aren't chosen

// The pages, and parts of them.
constexpr const char *BossPage = "CanvasPage_Main", *HeroPage = "CanvasPage_Hero";
const std::string About = "CanvasPage_Main.InfoLeft.", Actions = "CanvasPage_Main.InfoRight.",
                  Team = "CanvasPage_Hero.CanvsTop.";
// The tab of a group, from 0. Both pages have the same tabs.
std::string tabOf(const char* page, int group) {
    return formatText("%s.TeamSetCanvas.CanvasNum%d", page, group + 1);
}

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
const UnchartedSettings& rules() { return *StaticDB_Uncharted::Instance()->GetMightLim(); }

}  // namespace

void UNC_BossFrame::ShowFor(const ScreenTarget& target) {
    const auto& map = lands().info().map;
    if (!lands().hasBoss(target.id) || !StaticDB_Uncharted::Instance()->GetGroupInfo(map.group) ||
        !StaticDB_Uncharted::Instance()->GetBossInfo(map.boss))
        return;
    m_cell = target.id;
    Show();
}

void UNC_BossFrame::_initUI() {
    FormBase::_initUI();
    const auto most = size_t(rules().NumHero);
    m_picker.attach(
        this, {.list = "CanvasPage_Hero.CanvsBottom.HeroListBox", .filter = "CanvasPage_Hero.FilterBtn"},
        HeroPicker::slotsOf(get<D_ListBox>(Team + "SelectedListBox"), int(most)), {.limit = most});
    m_picker.onChanged([this] { showTeam(); });
    m_text.attach(get<D_Canvas>("CanvasPage_Main.InfoRight"),
                  {.label = "TipLabel", .text = "ScrollLabComment"});
    onClick(Actions + "BtnTeam", [this] { showHeroes(); });
    onClick(Actions + "BtnAttack", [this] { attack(); });
    onClick("BackImg", [this] {
        saveGroup();
        showBoss();
    });
    for (const char* page : {BossPage, HeroPage})
        for (int group = 0; group < UnchartedBattles::Groups; ++group)
            onClick(tabOf(page, group), [this, group] { chooseGroup(group); });
}

void UNC_BossFrame::_setText() {
    FormBase::_setText();
    setText(Actions + "BtnTeam.Label", Texts::Lineup);
    setText(Actions + "BtnAttack.Label", Texts::FightNow);
    setText("CanvasPage_Main.TeamSetCanvas.Label", TextGroups);
    for (int group = 0; group < UnchartedBattles::Groups; ++group) {
        const int number = group + 1;
        setText(tabOf(BossPage, group) + ".Label", std::to_string(number));
        setText(tabOf(HeroPage, group) + ".Label", formatText(GetTextInfo(TextGroup), number));
    }
}

void UNC_BossFrame::_initData() {
    FormBase::_initData();
    showBoss();
}

void UNC_BossFrame::_doClose() {
    saveGroup();
    FormBase::_doClose();
}

void UNC_BossFrame::openPage(Page page) {
    m_page = page;
    show(BossPage, page == Page::Boss);
    show(HeroPage, page == Page::Heroes);
    show("BackImg", page == Page::Heroes);
    showTabs();
}

// --- The boss

void UNC_BossFrame::showBoss() {
    openPage(Page::Boss);
    const auto& map = lands().info().map;
    const StaticDB_Uncharted& tables = *StaticDB_Uncharted::Instance();
    const T_UNC_GROUP* group = tables.GetGroupInfo(map.group);
    const T_UNC_BOSS* boss = tables.GetBossInfo(map.boss);
    if (!group || !boss) return;
    SetTitle(GetTextInfo(uint32_t(boss->NameId)));
    m_text.SetText(GetTextInfo(uint32_t(boss->TextId)));
    const T_HeroInfo* leader =
        boss->heroes.empty() ? nullptr : heroTables().GetHeroInfo(boss->heroes.front().hero);
    if (leader) setPicture(About + "HeroImg", leader->Icon_s);
    setText(About + "NameLabel", levelText(group->heroLevel));
    setText(About + "ScoreLabel", scoreText(group->BossInt));

    const ItemInfo* gift = tables.GetBossReward(map.group, uint16_t(lands().floor()));
    show(About + "Reward", gift);
    if (gift)
        showReward(get<D_Canvas>(About + "Reward"),
                   {.type = RewardItem, .id = gift->id, .amount = gift->count}, this);
    enable(About + "Reward", !map.bossRewardTaken);
    setText(About + "LabelTip", map.bossRewardTaken ? TextTaken : TextReward);

    const int stamina = rules().AccBossAf;
    show(Actions + "BtnAttack.CostCanvas", stamina > 0);
    auto* cost = get<D_Label>(Actions + "BtnAttack.CostCanvas.NumLabel");
    cost->SetText(std::to_string(stamina));
    cost->SetColor(enoughColor(UnchartedPlayer::Instance()->GetSp() >= stamina));
}

void UNC_BossFrame::attack() {
    if (UnchartedBattles::GetBattleHeros().empty()) {
        say(Texts::NoLineup);
        return showHeroes();
    }
    if (UnchartedPlayer::Instance()->GetSp() < rules().AccBossAf) {
        Close();
        return lands().BuySp();
    }
    UnchartedBattles::AttackUnchartedBoss(m_cell);
    Interlude::whenCovered([this] { Close(); });
}

// --- The groups

void UNC_BossFrame::showHeroes() {
    openPage(Page::Heroes);
    SetTitle(GetTextInfo(Texts::WhoComesAlong));
    m_picker.open(UnchartedBattles::GetBattleHeros());
    showTeam();
}

void UNC_BossFrame::showTeam() {
    setText(Team + "NumLabel", nameAndCount(GetTextInfo(Texts::ChooseHeroes),
                                            int64_t(m_picker.chosen().size()), rules().NumHero));
    showProtector(get<D_Canvas>(Team + "CanvasProtector"), m_picker.heroes());
}

// Highlights the tabs of the chosen group.
void UNC_BossFrame::showTabs() {
    for (const char* page : {BossPage, HeroPage})
        for (int group = 0; group < UnchartedBattles::Groups; ++group) {
            const std::string tab = tabOf(page, group);
            const bool isChosen = group == UnchartedBattles::chosenGroup();
            show(tab + ".ImgSelect", isChosen);
            show(tab + ".ImgNormal", !isChosen);
            get<D_Label>(tab + ".Label")->SetColor(isChosen ? White : Pale);
        }
}

void UNC_BossFrame::chooseGroup(int group) {
    saveGroup();  // saves the group that was chosen until now
    UnchartedBattles::chooseGroup(group);
    if (m_page == Page::Heroes) return showHeroes();
    showTabs();
    say(Texts::LineupInUse);
}

// Saves the heroes of the chosen group, if the player has changed them.
void UNC_BossFrame::saveGroup() {
    if (m_page != Page::Heroes || !m_picker.isChanged()) return;
    auto groups = UnchartedBattles::heroGroups();
    groups[size_t(UnchartedBattles::chosenGroup())] = m_picker.chosen();
    UnchartedBattles::saveGroups(groups);
    m_picker.keep();
}
