// The player's army in a battle: fills the strips of the battle screen, and shows there how his heroes and
// spells fare.
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/DefenseView.h"
#include "Classes/UI/Base/ReadAhead.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "engine/render/Texture.h"

using namespace engine;

void BattleFrame::preload() {
    readAhead(this);
    Player* player = GetMainPlayer();
    for (const Hero* hero : player->GetBattleHeroes())
        if (const T_HeroInfo* row = hero->GetHeroInfo()) TextureCache::preload(row->Icon_s);
    for (const auto& [kind, soldiers] : player->battleSet.soldiers)
        if (const T_SoldierInfo* row = soldierTables().GetSoldierInfo(kind))
            TextureCache::preload(row->Icon_s);
    for (const auto& [spell, level] : player->battleSet.spells) {
        if (const T_MagicInfo* row = magicTables().GetMagicInfo(spell)) TextureCache::preload(row->ImageIcon);
        MagicPlayer::GetInstance()->preload(spell, level);
    }
    for (const char* picture : {DefenseView::RedPicture, BattleStrips::SoldierBackground})
        TextureCache::preload(picture);
    HealthBar::preload();
    ActionPlayer::preloadCast();
}

// --- At the start

void BattleFrame::clearArmy() {
    m_strips->clear();
    m_soldiersLeft.clear();
    m_deployed.clear();
    m_heroesLeft.clear();
    m_magicLeft.clear();
}

void BattleFrame::InitBattleHero(const std::vector<Hero*>& heroes) {
    m_strips->clearUnits();
    m_heroesLeft.clear();
    show("CanvasSoldier", !heroes.empty());
    _initBattleHero(heroes);
    m_strips->_fillListBoxSoldier();
}

void BattleFrame::_initBattleHero(const std::vector<Hero*>& heroes) {
    m_guardian.show({heroes.begin(), heroes.end()}, gameState());
    const bool canBeSent = !look().beginsAtOnce;
    for (const Hero* hero : heroes)
        if (m_strips->addHero(*hero, canBeSent)) m_heroesLeft.push_back(uint32_t(hero->GetID()));
}

void BattleFrame::_initSoldier() {
    _initBattleHero(GetMainPlayer()->GetBattleHeroes());
    if (look().soldiers)
        for (const auto& [kind, soldiers] : GetMainPlayer()->battleSet.soldiers)
            if (m_strips->addSoldiers(kind, soldiers.count)) m_soldiersLeft[kind] = soldiers.count;
    m_strips->_autoSelectNext();
    m_strips->_fillListBoxSoldier();
}

void BattleFrame::_initMagic() {
    if (look().spells == SpellsShown::None) return;
    const bool areOwn = look().spells == SpellsShown::Own;
    std::map<uint16_t, int> levels;  // by spell
    if (areOwn)
        levels.insert(GetMainPlayer()->battleSet.spells.begin(), GetMainPlayer()->battleSet.spells.end());
    else if (const BattleSpells* given = BattleHub::get().givenSpells())
        levels = given->levels();
    for (auto [spell, level] : levels)
        if (m_strips->addSpell(spell, areOwn ? SelectMagic : SelectBossMagic)) m_magicLeft[spell] = level;
    if (areOwn) _initConsortiaBuff();
}

// --- While the battle runs

void BattleFrame::MagicPlayBegin(int spell, int level) {
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    const T_MagicLvlInfo* levelRow = magicTables().GetMagicLvlInfo(uint8_t(spell), uint8_t(level));
    if (!IsShow() || !row || !levelRow) return;
    // After one of the guild's spells, the others of its group wait for `CoexistCD`. After any other spell,
    // they wait as long as that spell works.
    const int seconds = look().spells == SpellsShown::Guild ? row->CoexistCD : levelRow->MagicTime;
    m_strips->coolDown(*row, float(seconds));
}

void BattleFrame::MagicPlayEnd() {
    if (IsShow() && m_magicLeft.empty()) GetMainPlayer()->CheckFinishAttack();
}

void BattleFrame::InitHeroHp(uint32_t hero, int hp) { ModifyHeroHp(hero, hp, hp); }

void BattleFrame::ModifyHeroHp(uint32_t hero, int maximum, int current) {
    if (IsShow()) m_strips->showHealth(hero, maximum, current);
}

void BattleFrame::HeroDead(uint32_t hero) {
    if (IsShow()) m_strips->showDead(hero);
}
