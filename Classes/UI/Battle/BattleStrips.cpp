// The strips of the battle screen: an item for each hero, kind of soldier and spell that the player can send.
// Those that were used stay, and are greyed or marked. BattleLanding.cpp sends the units to the map.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/DefenseView.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Base/GameStateScreens.h"
#include "Classes/UI/Base/ReadAhead.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "engine/render/Texture.h"

using namespace engine;

namespace {

constexpr float ChosenScale = 1.1f;

const BattleLook& look() { return battleLook(gameState()); }
BattleScene* field() { return SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle); }

bool isMagic(E_BattleFrame_SelecteType kind) { return kind == SelectMagic || kind == SelectBossMagic; }

D_Image* portraitOf(D_Canvas* item) {
    D_Image* soldier = dynamic_cast<D_Image*>(item->GetControl("ImgSoldier"));
    return soldier ? soldier : item->Find<D_Image>("ImgMagic");
}

// What an item stands for: a kind of soldier, an object id of a hero, or a spell. The item stores the id in
// its own tag, and the kind in that of its portrait.
void represent(D_Canvas* item, E_BattleFrame_SelecteType kind, int id) {
    item->setTag(id);
    portraitOf(item)->setTag(kind);
}
int idOf(const D_Canvas* item) { return item->getTag(); }
E_BattleFrame_SelecteType kindOf(D_Canvas* item) {
    return E_BattleFrame_SelecteType(portraitOf(item)->getTag());
}
// An item that stands for nothing: it only fills the strip, or its spell was used.
void setEmpty(D_Canvas* item) { item->setTag(-1); }
bool isEmpty(const D_Canvas* item) { return item->getTag() == -1; }

D_Canvas* itemAt(const D_ListBox* list, int index) { return list->Data(index)->Find<D_Canvas>("ItemCanvas"); }

// The number of items that are visible at once.
int roomIn(const D_ListBox* strip) { return strip->Width() / std::max(strip->GetTemplate()->Width(), 1); }

void choose(D_Canvas* item, bool chosen) {
    item->Find<D_Image>("ImageSelected")->setVisible(chosen);
    item->setScale(chosen ? ChosenScale : 1);
}

void fill(D_Canvas* item, bool filled) {
    for (const char* part : {"ImgSoldier", "ImgBkg", "LabelNum"}) item->Find(part)->setVisible(filled);
    item->Find("ImgBkg1")->setVisible(!filled);
    for (const char* later : {"ImgDead", "ImgFights"}) item->Find(later)->setVisible(false);
    item->Find("ProgressHp")->setVisible(false);
    choose(item, false);
}

void grey(D_Canvas* item) {
    item->SetTouchEnable(false);
    portraitOf(item)->SetGray(true);
    if (auto* background = dynamic_cast<D_Image*>(item->GetControl("ImgBkg"))) background->SetGray(true);
}

// Marks a hero who fights. His portrait isn't greyed, since he is alive; only the frame around it changes.
void markFighting(D_Canvas* item) {
    item->SetTouchEnable(false);
    item->Find("ImgFights")->setVisible(true);
}

}  // namespace

void BattleFrame::findStrips() {
    find(m_soldierList, "CanvasSoldier.ListBoxSoldier");
    find(m_magicList, "CanvasMagic.ListBoxMagic");
    NC::AddListener(NC::HealthBegins, this, &BattleFrame::InitHeroHp);
    NC::AddListener(NC::HealthChanges, this, &BattleFrame::ModifyHeroHp);
}

void BattleFrame::clearStrips() {
    m_soldierList->RemoveAll();
    m_magicList->RemoveAll();
    m_choice = {};
    m_soldiersLeft.clear();
    m_deployed.clear();
    m_heroesLeft.clear();
    m_magicLeft.clear();
}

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
    for (const char* picture : {DefenseView::InBattle, "ui/res/head_bk_soldier.png"})
        TextureCache::preload(picture);
    HealthBar::preload();
    ActionPlayer::preloadCast();
}

// --- Items

D_Canvas* BattleFrame::addItem(int id, E_BattleFrame_SelecteType kind, const std::string& picture) {
    D_Canvas* row = (isMagic(kind) ? m_magicList : m_soldierList)->Append();
    if (!row) return nullptr;
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    represent(item, kind, id);
    item->SetTouchEnable(true);
    if (!isMagic(kind)) fill(item, true);
    portraitOf(item)->SetImage(picture);
    choose(item, false);
    onClick(item, &BattleFrame::_stripClick);
    return item;
}

void BattleFrame::InitBattleHero(const std::vector<Hero*>& heroes) {
    m_soldierList->RemoveAll();
    m_heroesLeft.clear();
    m_choice = {};
    show("CanvasSoldier", !heroes.empty());
    _initBattleHero(heroes);
    _fillListBoxSoldier();
}

void BattleFrame::_initBattleHero(const std::vector<Hero*>& heroes) {
    m_guardian.show({heroes.begin(), heroes.end()}, gameState());
    const bool watched = look().beginsAtOnce;
    for (Hero* hero : heroes) {
        const T_HeroInfo* row = hero->GetHeroInfo();
        D_Canvas* item = row ? addItem(hero->GetID(), SelectHero, row->Icon_s) : nullptr;
        if (!item) continue;
        m_heroesLeft.push_back(uint32_t(hero->GetID()));
        ActionPlayer::preloadHero(hero->GetBaseID());
        SetHeroBkgByHero(item->Find<D_Image>("ImgBkg"), hero);
        item->Find<D_Label>("LabelNum")->SetText(levelText(hero->GetLvl()));
        item->Find<D_Image>("ImageSelected")->SetImage("ui/res/head_selected.png");
        auto* health = item->Find<D_ProgressEx>("ProgressHp");
        health->setVisible(true);
        health->SetMaximum(100);
        health->SetContentValue(100);
        if (watched) grey(item);
    }
}

void BattleFrame::_initSoldier() {
    _initBattleHero(GetMainPlayer()->GetBattleHeroes());
    if (look().soldiers)
        for (const auto& [kind, soldiers] : GetMainPlayer()->battleSet.soldiers) {
            const T_SoldierInfo* row = soldierTables().GetSoldierInfo(kind);
            D_Canvas* item = row ? addItem(kind, SelectSoldier, row->Icon_s) : nullptr;
            if (!item) continue;
            m_soldiersLeft[kind] = soldiers.count;
            ActionPlayer::preloadSoldier(kind, true);
            item->Find<D_Image>("ImgBkg")->SetImage("ui/res/head_bk_soldier.png");
            item->Find<D_Image>("ImageSelected")->SetImage("ui/res/head_selected_soldier.png");
            item->Find<D_Label>("LabelNum")->SetText(timesText(soldiers.count));
        }
    _autoSelectNext();
    _fillListBoxSoldier();
}

void BattleFrame::_fillListBoxSoldier() {
    if (!m_soldierList->GetTemplate()) return;
    const int room = roomIn(m_soldierList);
    while (m_soldierList->Count() < room) {
        D_Canvas* row = m_soldierList->Append();
        if (!row) return;
        auto* item = row->Find<D_Canvas>("ItemCanvas");
        setEmpty(item);
        item->SetTouchEnable(false);
        fill(item, false);
    }
}

void BattleFrame::_initMagic() {
    const SpellsShown shown = look().spells;
    if (shown == SpellsShown::None) return;
    std::map<uint16_t, int> spells;
    if (shown == SpellsShown::Own)
        spells.insert(GetMainPlayer()->battleSet.spells.begin(), GetMainPlayer()->battleSet.spells.end());
    else if (const BattleSpells* given = BattleHub::get().givenSpells())
        spells = given->levels();
    for (auto [spell, level] : spells) {
        const T_MagicInfo* row = magicTables().GetMagicInfo(spell);
        const auto kind = shown == SpellsShown::Own ? SelectMagic : SelectBossMagic;
        D_Canvas* item = row ? addItem(spell, kind, row->ImageIcon) : nullptr;
        if (!item) continue;
        m_magicLeft[spell] = level;
        auto* timer = item->Find<D_TimerImage>("CDTimer");
        timer->setTag(spell);
        timer->setVisible(false);
    }
    if (shown == SpellsShown::Own) _initConsortiaBuff();
}

// --- The selection

void BattleFrame::_stripClick(D_Control* control) {
    auto* item = static_cast<D_Canvas*>(control);
    if (isBarred(item)) return void(checkSendHero(uint32_t(idOf(item))));
    SelectItem(item);
    field()->acceptTaps();
    if (m_choice.kind != SelectBossMagic) return;
    // Spells that the mode gives are cast at once, since they need no position.
    float x = 0, y = 0;
    SendSoldier(x, y);
}

void BattleFrame::clearSelection() {
    if (D_Canvas* old = m_choice.item) choose(old, false);
    m_choice = {};
}

void BattleFrame::SelectItem(D_Canvas* item) {
    clearSelection();
    m_choice.item = item;
    m_choice.kind = kindOf(item);
    m_choice.id = idOf(item);
    choose(item, true);
}

void BattleFrame::_autoSelectNext() {
    for (int i = 0; i < m_soldierList->Count(); ++i) {
        D_Canvas* item = itemAt(m_soldierList, i);
        if (isEmpty(item)) break;
        if (!item->IsTouchEnable() || isBarred(item)) continue;
        SelectItem(item);
        return bringIntoView(i);
    }
    clearSelection();
}

// True if another hero of his family was sent: then he can't be selected. If enough heroes were sent, he can,
// and the player sees the reason when he taps the map.
bool BattleFrame::isBarred(D_Canvas* item) {
    return kindOf(item) == SelectHero && whyNot(uint32_t(idOf(item))) >= FamilyHasGone;
}

// Scrolls to an item if the strip is longer than the screen.
void BattleFrame::bringIntoView(int index) {
    constexpr float seconds = 0.2f;
    D_TableView* strip = m_soldierList->table();
    const float step = m_soldierList->GetTemplate()->getContentSize().width,
                view = strip->getViewSize().width;
    const float from = -float(index) * step, at = strip->getContentOffset().x;
    const float to = std::clamp(at, from, std::max(from, from - step + view));
    if (to != at) strip->moveContentOffset({to, 0}, seconds);
}

// Marks an item as used. A finger that is still on the map is ignored, so that it doesn't send the next unit.
void BattleFrame::spend(D_Canvas* item) {
    kindOf(item) == SelectHero ? markFighting(item) : grey(item);
    clearSelection();
    field()->ignoreFinger();
}

// Marks a spell as used. Its grey item stays, so that the others don't move just when the player taps them.
void BattleFrame::spendSpell(D_Canvas* item) {
    setEmpty(item);
    spend(item);
}

D_Canvas* BattleFrame::spellItem(uint16_t skill) const {
    for (int i = 0; i < m_magicList->Count(); ++i) {
        D_Canvas* item = itemAt(m_magicList, i);
        const auto spell = m_magicLeft.find(uint16_t(idOf(item)));
        if (spell == m_magicLeft.end()) continue;
        const T_MagicLvlInfo* row =
            magicTables().GetMagicLvlInfo(uint8_t(spell->first), uint8_t(spell->second));
        if (row && row->SkillID == skill) return item;
    }
    return nullptr;
}

// --- Spells of one group wait for each other

void BattleFrame::coolDown(int group, int except, float seconds, bool runs) {
    for (int i = 0; i < m_magicList->Count(); ++i) {
        D_Canvas* item = itemAt(m_magicList, i);
        const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(idOf(item)));
        if (!row || row->Coexist != group || idOf(item) == except) continue;
        auto* timer = item->Find<D_TimerImage>("CDTimer");
        item->SetTouchEnable(false);
        timer->setVisible(true);
        timer->setPercentage(100);
        if (runs) timer->RunCDTime(seconds, bind(this, &BattleFrame::_coolDownCallBack));
    }
}

void BattleFrame::_coolDownCallBack(D_Control* timer) {
    timer->setVisible(false);
    if (D_Canvas* item = timer->GetCanvas()) item->SetTouchEnable(true);
}

void BattleFrame::MagicPlayBegin(int spell, int level) {
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    const T_MagicLvlInfo* now = magicTables().GetMagicLvlInfo(uint8_t(spell), uint8_t(level));
    if (!IsShow() || !row || !now) return;
    const int seconds = look().spells == SpellsShown::Guild ? int(row->CoexistCD) : now->MagicTime;
    coolDown(row->Coexist, spell, float(seconds), true);
}

void BattleFrame::MagicPlayEnd() {
    if (IsShow() && m_magicLeft.empty()) GetMainPlayer()->CheckFinishAttack();
}

// --- Heroes on the field

D_Canvas* BattleFrame::heroItem(uint32_t hero) const {
    for (int i = 0; m_soldierList && i < m_soldierList->Count(); ++i) {
        D_Canvas* item = itemAt(m_soldierList, i);
        if (idOf(item) == int(hero) && kindOf(item) == SelectHero) return item;
    }
    return nullptr;
}

void BattleFrame::InitHeroHp(uint32_t hero, int hp) { ModifyHeroHp(hero, hp, hp); }

void BattleFrame::ModifyHeroHp(uint32_t hero, int maximum, int current) {
    // If the hero still waits in the strip, the message is about another one: the defender's heroes may have
    // the same ids.
    D_Canvas* item = IsShow() ? heroItem(hero) : nullptr;
    if (!item || item->IsTouchEnable()) return;
    auto* health = item->Find<D_ProgressEx>("ProgressHp");
    health->SetMaximum(maximum);
    health->SetContentValue(current);
    health->setVisible(current >= 1);
}

void BattleFrame::showFallen(D_Canvas* item) {
    grey(item);
    item->Find("ImgDead")->setVisible(true);
    for (const char* past : {"ProgressHp", "ImgFights"}) item->Find(past)->setVisible(false);
}

// Shows that a hero has died. If the strip is longer than the screen, his item moves to its end.
void BattleFrame::HeroDead(uint32_t id) {
    D_Canvas* item = IsShow() ? heroItem(id) : nullptr;
    if (!item) return;
    int index = 0;
    while (itemAt(m_soldierList, index) != item) ++index;
    // In team battles, the server gives heroes other ids, so that the player's own list can't be used.
    const bool last = index == m_soldierList->Count() - 1;
    if (look().beginsAtOnce || last || m_soldierList->Count() <= roomIn(m_soldierList))
        return showFallen(item);
    const Hero* hero = LentHeroes::findFighter(id);
    if (!hero || !hero->GetHeroInfo()) return;
    D_Canvas* chosen = m_choice.item;
    m_soldierList->Remove(index);
    // Removes the fillers at the end, since dead heroes are placed there.
    for (int i = m_soldierList->Count() - 1; i >= 0 && isEmpty(itemAt(m_soldierList, i)); --i)
        m_soldierList->Remove(i);
    D_Canvas* fallen = addItem(int(id), SelectHero, hero->GetHeroInfo()->Icon_s);
    SetHeroBkgByHero(fallen->Find<D_Image>("ImgBkg"), hero);
    fallen->Find<D_Label>("LabelNum")->SetText(levelText(hero->GetLvl()));
    showFallen(fallen);
    _fillListBoxSoldier();
    if (!chosen) _autoSelectNext();
}
