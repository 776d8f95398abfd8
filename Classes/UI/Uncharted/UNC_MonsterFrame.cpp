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

constexpr int LineupEffect = 66;
constexpr int Places = 9;  // places in a line-up

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
int cost() { return StaticDB_Uncharted::Instance()->GetMightLim()->AccAf; }  // of an attack, in stamina

// Creates the monster as a hero for a moment, since heroes compute their battle power themselves.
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
    m_shine.play(LineupEffect, get("HeroTeamCanvas"));
    Refresh();
}

void UNC_MonsterFrame::Refresh() {
    if (!IsShow()) return;
    const UnchartedMonster* group = lands().GetMonster(m_cell);
    SetTitle(group ? text(group->name) : "");
    const auto& lineup = lands().GetMonsterLineUp();  // empty until it arrives
    const Monsters monsters =
        lineup ? Message::entries(lineup->monsters, std::min<int>(lineup->count, Places)) : Monsters();
    showLineup(monsters);
    showLeader(monsters);
    setText("RewardCanvs.SpLabel", std::to_string(lineup ? lineup->sp : 0));
    setText("RewardCanvs.ExpLabel", lineup ? scoreText(lineup->score) : "0");
    enable("BtnCanvas.BtnAttack", lineup.has_value());
    auto* price = get<D_Label>("BtnCanvas.BtnAttack.CostCanvas.NumLabel");
    price->SetText(std::to_string(cost()));
    price->SetColor(enoughColor(UnchartedPlayer::Instance()->GetSp() >= cost()));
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
    constexpr int nobody = 0, noLevel = 0;
    for (int place = 0; place < Places; ++place) showGuard(cellAt(place), nobody, noLevel);
    int power = 0;
    for (const auto& monster : monsters) {
        power += powerOf(monster);
        const bool hasPlace = monster.position >= 1 && monster.position <= Places;
        if (!hasPlace) continue;
        D_Canvas* cell = cellAt(monster.position - 1);
        showGuard(cell, monster.kind, monster.level);
        constexpr float petSize = 0.4f;
        constexpr engine::Point besideHero{60, 40};
        if (monster.pet) showFigure(cell->Find("ImgHero"), monster.pet, petSize, besideHero);
    }
    setText("LabelBattlePower", std::to_string(power));
}

void UNC_MonsterFrame::attack() {
    if (CHeroTeamMgr::Instance()->IsUNCHomeTeamEmpty()) {
        say(Texts::NoLineup);
        Close();
        return CHeroTeamMgr::Instance()->GotoTeamSetting(TeamUncharted, this);
    }
    Close();
    if (UnchartedPlayer::Instance()->GetSp() < cost()) return lands().BuySp();
    UnchartedBattles::AttackUnchartedMonster(m_cell);
}

void UNC_MonsterFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
