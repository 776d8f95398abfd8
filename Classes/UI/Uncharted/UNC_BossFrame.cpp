#include "Classes/UI/Uncharted/UNC_BossFrame.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedBattles.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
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
constexpr engine::Color3 Other{219, 215, 178};  // labels of the groups that aren't chosen
const std::string left = "CanvasPage_Main.InfoLeft.", right = "CanvasPage_Main.InfoRight.",
                  top = "CanvasPage_Hero.CanvsTop.";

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
        HeroPicker::slotsOf(get<D_ListBox>(top + "SelectedListBox"), int(most)), {.limit = most});
    m_picker.onChanged([this] { showTeam(); });
    m_text.attach(get<D_Canvas>("CanvasPage_Main.InfoRight"),
                  {.label = "TipLabel", .text = "ScrollLabComment"});
    onClick(right + "BtnTeam", [this] { showHeroes(); });
    onClick(right + "BtnAttack", [this] { attack(); });
    onClick("BackImg", [this] {
        keepGroup();
        showBoss();
    });
    for (const char* page : {"CanvasPage_Main", "CanvasPage_Hero"})
        for (int group = 0; group < UnchartedBattles::Groups; ++group)
            onClick(formatText("%s.TeamSetCanvas.CanvasNum%d", page, group + 1),
                    [this, group] { chooseGroup(group); });
}

void UNC_BossFrame::_setText() {
    FormBase::_setText();
    setText(right + "BtnTeam.Label", Texts::Lineup);
    setText(right + "BtnAttack.Label", Texts::FightNow);
    setText("CanvasPage_Main.TeamSetCanvas.Label", TextGroups);
    for (int group = 1; group <= UnchartedBattles::Groups; ++group) {
        setText(formatText("CanvasPage_Main.TeamSetCanvas.CanvasNum%d.Label", group), std::to_string(group));
        setText(formatText("CanvasPage_Hero.TeamSetCanvas.CanvasNum%d.Label", group),
                formatText(GetTextInfo(TextGroup), group));
    }
}

void UNC_BossFrame::_initData() {
    FormBase::_initData();
    showBoss();
}

void UNC_BossFrame::_doClose() {
    keepGroup();
    FormBase::_doClose();
}

// --- The boss

void UNC_BossFrame::showBoss() {
    m_choosing = false;
    show("CanvasPage_Main");
    show("CanvasPage_Hero", false);
    show("BackImg", false);
    showGroups();
    const auto& map = lands().info().map;
    const StaticDB_Uncharted& tables = *StaticDB_Uncharted::Instance();
    const T_UNC_GROUP* group = tables.GetGroupInfo(map.group);
    const T_UNC_BOSS* boss = tables.GetBossInfo(map.boss);
    if (!group || !boss) return;
    SetTitle(GetTextInfo(uint32_t(boss->NameId)));
    m_text.SetText(GetTextInfo(uint32_t(boss->TextId)));
    if (const T_HeroInfo* head =
            boss->heroes.empty() ? nullptr : heroTables().GetHeroInfo(boss->heroes[0].hero))
        setPicture(left + "HeroImg", head->Icon_s);
    setText(left + "NameLabel", levelText(group->heroLevel));
    setText(left + "ScoreLabel", scoreText(group->BossInt));

    const ItemInfo* reward = tables.GetBossReward(map.group, uint16_t(lands().floor()));
    show(left + "Reward", reward);
    if (reward) showReward(get<D_Canvas>(left + "Reward"), {RewardItem, reward->id, reward->count}, this);
    enable(left + "Reward", !map.bossRewardTaken);
    setText(left + "LabelTip", map.bossRewardTaken ? TextTaken : TextReward);

    show(right + "BtnAttack.CostCanvas", rules().AccBossAf > 0);
    auto* cost = get<D_Label>(right + "BtnAttack.CostCanvas.NumLabel");
    cost->SetText(std::to_string(rules().AccBossAf));
    cost->SetColor(UnchartedPlayer::Instance()->GetSp() < rules().AccBossAf ? Red : White);
}

void UNC_BossFrame::attack() {
    if (UnchartedBattles::GetBattleHeros().empty()) {
        say(Texts::NoLineup);
        return showHeroes();
    }
    Close();
    if (UnchartedPlayer::Instance()->GetSp() < rules().AccBossAf) return lands().BuySp();
    UnchartedBattles::AttackUnchartedBoss(m_cell);
}

// --- The groups

void UNC_BossFrame::showGroups() {
    for (const char* page : {"CanvasPage_Main", "CanvasPage_Hero"})
        for (int group = 0; group < UnchartedBattles::Groups; ++group) {
            const std::string tab = formatText("%s.TeamSetCanvas.CanvasNum%d", page, group + 1);
            const bool chosen = group == UnchartedBattles::chosenGroup();
            show(tab + ".ImgSelect", chosen);
            show(tab + ".ImgNormal", !chosen);
            get<D_Label>(tab + ".Label")->SetColor(chosen ? White : Other);
        }
}

void UNC_BossFrame::chooseGroup(int group) {
    keepGroup();
    UnchartedBattles::chooseGroup(group);
    if (m_choosing) return showHeroes();
    showGroups();
    say(Texts::LineupInUse);
}

void UNC_BossFrame::keepGroup() {
    if (!m_choosing || !m_picker.isChanged()) return;
    auto groups = UnchartedBattles::heroGroups();
    groups[size_t(UnchartedBattles::chosenGroup())] = m_picker.chosen();
    UnchartedBattles::saveGroups(groups);
    m_picker.keep();
}

void UNC_BossFrame::showHeroes() {
    m_choosing = true;
    SetTitle(GetTextInfo(Texts::WhoComesAlong));
    show("CanvasPage_Main", false);
    show("CanvasPage_Hero");
    show("BackImg");
    showGroups();
    m_picker.open(UnchartedBattles::GetBattleHeros());
    showTeam();
}

void UNC_BossFrame::showTeam() {
    setText(top + "NumLabel", nameAndCount(GetTextInfo(Texts::ChooseHeroes),
                                           int64_t(m_picker.chosen().size()), rules().NumHero));
    showProtector(get<D_Canvas>(top + "CanvasProtector"), m_picker.heroes());
}
