#include "Classes/UI/Uncharted/UNC_MonsterFrame.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedBattles.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/SandTable/GuardCell.h"
#include "Classes/UI/Uncharted/SeasonRewards.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Shine = 66;  // effect
constexpr int Places = 9;

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
int cost() { return StaticDB_Uncharted::Instance()->GetMightLim()->AccAf; }

int powerOf(const UnchartedMonsters::Monster& monster) {
    Hero* hero = HeroSpec{.kind = monster.kind,
                          .id = monster.id,
                          .level = monster.level,
                          .skillLevel = monster.skillLevel,
                          .talent = monster.talent,
                          .fateLevel = monster.fateLevel,
                          .skin = monster.skin}
                     .make();
    if (!hero) return 0;
    const int power = hero->GetPower();
    GameObjectManager::Instance()->DestoryObject(hero);
    return power;
}

}  // namespace

void UNC_MonsterFrame::ShowFor(const ScreenTarget& target) {
    if (!lands().GetMonster(target.id)) return;
    m_cell = target.id;
    Show();
}

void UNC_MonsterFrame::_initUI() {
    FormBase::_initUI();
    onClick("BtnCanvas.BtnAttack", [this] { attack(); });
    onClick("BtnCanvas.BtnCancel", [this] { Close(); });
}

void UNC_MonsterFrame::_setText() {
    FormBase::_setText();
    setText("RewardCanvs.TitleLabel", Texts::WhatYouWin);
    setText("BtnCanvas.BtnAttack.Label", Texts::Attack);
    setText("BtnCanvas.BtnCancel.Label", Texts::Leave);
}

void UNC_MonsterFrame::_initData() {
    FormBase::_initData();
    lands().MyRequestUnchartedMonsterLineup(m_cell);
    m_shine.play(Shine, get("HeroTeamCanvas"));
    Refresh();
}

void UNC_MonsterFrame::Refresh() {
    if (!IsShow()) return;
    const UnchartedMonster* group = lands().GetMonster(m_cell);
    const auto& known = lands().GetMonsterLineUp();
    SetTitle(group ? text(group->name) : "");
    const Monsters monsters =
        known ? Message::entries(known->monsters, std::min<int>(known->count, Places)) : Monsters();
    showLineup(monsters);
    showLeader(monsters);
    setText("RewardCanvs.SpLabel", std::to_string(known ? known->sp : 0));
    setText("RewardCanvs.ExpLabel", known ? scoreText(known->score) : "0");
    enable("BtnCanvas.BtnAttack", known.has_value());
    auto* price = get<D_Label>("BtnCanvas.BtnAttack.CostCanvas.NumLabel");
    price->SetText(std::to_string(cost()));
    price->SetColor(UnchartedPlayer::Instance()->GetSp() < cost() ? Red : White);
}

void UNC_MonsterFrame::showLeader(Monsters monsters) {
    const T_HeroInfo* leader = monsters.empty() ? nullptr : heroTables().GetHeroInfo(monsters.front().kind);
    show("InfoCanvas.HeroCanvs", leader);
    if (!leader) return;
    setPicture("InfoCanvas.HeroCanvs.HeroImg", leader->Icon_s);
    setText("InfoCanvas.HeroCanvs.LvlLabel", levelText(monsters.front().level));
}

void UNC_MonsterFrame::showLineup(Monsters monsters) {
    const auto cellAt = [this](int place) {
        return get<D_Canvas>(formatText("HeroTeamCanvas.CellCanvas.Cell%d", place));
    };
    constexpr int nobody = 0;
    for (int place = 0; place < Places; ++place) showGuard(cellAt(place), nobody, 0);
    int power = 0;
    for (const auto& monster : monsters) {
        power += powerOf(monster);
        if (monster.position < 1 || monster.position > Places) continue;
        D_Canvas* cell = cellAt(monster.position - 1);
        showGuard(cell, monster.kind, monster.level);
        constexpr float petSize = 0.4f;
        constexpr engine::Point besideHero{60, 40};
        if (monster.pet) showFigure(cell->Find("ImgHero"), monster.pet, petSize, besideHero);
    }
    setText("LabelBattlePower", std::to_string(power));
}

void UNC_MonsterFrame::attack() {
    const bool isEmpty = CHeroTeamMgr::Instance()->IsUNCHomeTeamEmpty();
    if (isEmpty) say(Texts::NoLineup);
    Close();
    if (isEmpty) return CHeroTeamMgr::Instance()->GotoTeamSetting(TeamUncharted, this);
    if (UnchartedPlayer::Instance()->GetSp() < cost()) return lands().BuySp();
    UnchartedBattles::AttackUnchartedMonster(m_cell);
}

void UNC_MonsterFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
