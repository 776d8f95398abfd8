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

constexpr int Shine = 66, Places = 9;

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
    const auto& monsters = lands().GetMonsterLineUp();
    SetTitle(group ? text(group->name) : "");
    for (int place = 0; place < Places; ++place)
        showGuard(get<D_Canvas>(formatText("HeroTeamCanvas.CellCanvas.Cell%d", place)), 0, 0);
    int power = 0;
    const T_HeroInfo* leader = nullptr;
    if (monsters && monsters->count) leader = heroTables().GetHeroInfo(monsters->monsters[0].kind);
    show("InfoCanvas.HeroCanvs", leader);
    if (leader) {
        setPicture("InfoCanvas.HeroCanvs.HeroImg", leader->Icon_s);
        setText("InfoCanvas.HeroCanvs.LvlLabel", levelText(monsters->monsters[0].level));
    }
    if (monsters)
        for (const auto& monster :
             Message::entries(monsters->monsters, std::min<int>(monsters->count, Places))) {
            power += powerOf(monster);
            if (monster.position < 1 || monster.position > Places) continue;
            auto* cell = get<D_Canvas>(formatText("HeroTeamCanvas.CellCanvas.Cell%d", monster.position - 1));
            showGuard(cell, monster.kind, monster.level);
            constexpr float companionSize = 0.4f;
            if (monster.pet) showFigure(cell->Find("ImgHero"), monster.pet, companionSize, {60, 40});
        }
    setText("LabelBattlePower", std::to_string(power));
    setText("RewardCanvs.SpLabel", std::to_string(monsters ? monsters->sp : 0));
    setText("RewardCanvs.ExpLabel", monsters ? scoreText(monsters->score) : "0");
    enable("BtnCanvas.BtnAttack", monsters.has_value());
    auto* price = get<D_Label>("BtnCanvas.BtnAttack.CostCanvas.NumLabel");
    price->SetText(std::to_string(cost()));
    price->SetColor(UnchartedPlayer::Instance()->GetSp() < cost() ? Red : White);
}

void UNC_MonsterFrame::attack() {
    const bool nobody = CHeroTeamMgr::Instance()->IsUNCHomeTeamEmpty();
    if (nobody) say(Texts::NoLineup);
    Close();
    if (nobody) return CHeroTeamMgr::Instance()->GotoTeamSetting(TeamUncharted, this);
    if (UnchartedPlayer::Instance()->GetSp() < cost()) return lands().BuySp();
    UnchartedBattles::AttackUnchartedMonster(m_cell);
}

void UNC_MonsterFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
