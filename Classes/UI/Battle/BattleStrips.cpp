#include "Classes/UI/Battle/BattleStrips.h"

#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_TimerImage.h"

using namespace engine;

namespace {

constexpr float ChosenScale = 1.1f;

const BattleLook& look() { return battleLook(gameState()); }
BattleScene* field() { return SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle); }

bool isMagic(E_BattleFrame_SelecteType kind) { return kind == SelectMagic || kind == SelectBossMagic; }

D_Image* portraitOf(D_Canvas* item) {
    D_Image* unit = dynamic_cast<D_Image*>(item->GetControl("ImgSoldier"));
    return unit ? unit : item->Find<D_Image>("ImgMagic");
}

// An item stores the id of what it stands for in its own tag, and the kind in the tag of its portrait.
void represent(D_Canvas* item, E_BattleFrame_SelecteType kind, int id) {
    item->setTag(id);
    portraitOf(item)->setTag(kind);
}
int idOf(const D_Canvas* item) { return item->getTag(); }
E_BattleFrame_SelecteType kindOf(D_Canvas* item) {
    return E_BattleFrame_SelecteType(portraitOf(item)->getTag());
}
// An item that stands for nothing: it only fills the strip, or its spell was used.
constexpr int Nothing = -1;
void setEmpty(D_Canvas* item) { item->setTag(Nothing); }
bool isEmpty(const D_Canvas* item) { return item->getTag() == Nothing; }

// Each row of a strip contains one item.
D_Canvas* itemIn(D_Canvas* row) { return row->Find<D_Canvas>("ItemCanvas"); }
D_Canvas* itemAt(const D_ListBox* strip, int index) { return itemIn(strip->Data(index)); }

// The number of items that are visible at once.
int roomIn(const D_ListBox* strip) { return strip->Width() / std::max(strip->GetTemplate()->Width(), 1); }

void showChosen(D_Canvas* item, bool chosen) {
    item->Find<D_Image>("ImageSelected")->setVisible(chosen);
    item->setScale(chosen ? ChosenScale : 1);
}

void showFilled(D_Canvas* item, bool filled) {
    for (const char* part : {"ImgSoldier", "ImgBkg", "LabelNum"}) item->Find(part)->setVisible(filled);
    item->Find("ImgBkg1")->setVisible(!filled);
    for (const char* later : {"ImgDead", "ImgFights", "ProgressHp"}) item->Find(later)->setVisible(false);
    showChosen(item, false);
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

void showFallen(D_Canvas* item) {
    grey(item);
    item->Find("ImgDead")->setVisible(true);
    for (const char* past : {"ProgressHp", "ImgFights"}) item->Find(past)->setVisible(false);
}

// Why the mode doesn't allow a hero: `HeroRefusal` bits. Only the league and the World Boss check this.
int refusalOf(uint32_t hero) {
    const auto& check = BattleHub::get().heroCheck;
    return look().freshHeroes && check ? check(hero) : MayGo;
}

// Whether an item can't be chosen, since another hero of the same family was sent. If enough heroes were
// sent, the others can still be chosen, but a tap on the map shows why they can't be sent.
bool isBarred(D_Canvas* item) {
    return kindOf(item) == SelectHero && (refusalOf(uint32_t(idOf(item))) & FamilyHasGone);
}

}  // namespace

void BattleStrips::attach(D_ListBox* units, D_ListBox* spells, std::function<void()> castAtOnce) {
    m_units = units;
    m_spells = spells;
    m_castAtOnce = std::move(castAtOnce);
}

void BattleStrips::clearUnits() {
    m_units->RemoveAll();
    m_choice = {};
}

void BattleStrips::clear() {
    clearUnits();
    m_spells->RemoveAll();
}

// --- Adding items

D_Canvas* BattleStrips::add(E_BattleFrame_SelecteType kind, int id, const std::string& picture) {
    D_Canvas* row = (isMagic(kind) ? m_spells : m_units)->Append();
    if (!row) return nullptr;
    D_Canvas* item = itemIn(row);
    represent(item, kind, id);
    if (!isMagic(kind)) showFilled(item, true);
    portraitOf(item)->SetImage(picture);
    showChosen(item, false);
    item->SetTouchEnable(true);
    item->SetClickSound(Tap);
    item->AppendEvent(EvtClick, this, &BattleStrips::tap);
    return item;
}

D_Canvas* BattleStrips::addPortrait(const Hero& hero) {
    const T_HeroInfo* row = hero.GetHeroInfo();
    D_Canvas* item = row ? add(SelectHero, hero.GetID(), row->Icon_s) : nullptr;
    if (!item) return nullptr;
    SetHeroBkgByHero(item->Find<D_Image>("ImgBkg"), &hero);
    item->Find<D_Label>("LabelNum")->SetText(levelText(hero.GetLvl()));
    return item;
}

bool BattleStrips::addHero(const Hero& hero, bool canBeSent) {
    D_Canvas* item = addPortrait(hero);
    if (!item) return false;
    ActionPlayer::preloadHero(hero.GetBaseID());
    item->Find<D_Image>("ImageSelected")->SetImage("ui/res/head_selected.png");
    constexpr int full = 100;  // shown until the battle reports the hero's HP
    auto* health = item->Find<D_ProgressEx>("ProgressHp");
    health->setVisible(true);
    health->SetMaximum(full);
    health->SetContentValue(full);
    if (!canBeSent) grey(item);
    return true;
}

bool BattleStrips::addSoldiers(uint16_t kind, int count) {
    const T_SoldierInfo* row = soldierTables().GetSoldierInfo(kind);
    D_Canvas* item = row ? add(SelectSoldier, kind, row->Icon_s) : nullptr;
    if (!item) return false;
    constexpr bool own = true;
    ActionPlayer::preloadSoldier(kind, own);
    item->Find<D_Image>("ImgBkg")->SetImage(SoldierBackground);
    item->Find<D_Image>("ImageSelected")->SetImage("ui/res/head_selected_soldier.png");
    item->Find<D_Label>("LabelNum")->SetText(timesText(count));
    return true;
}

bool BattleStrips::addSpell(uint16_t spell, E_BattleFrame_SelecteType kind) {
    const T_MagicInfo* row = magicTables().GetMagicInfo(spell);
    D_Canvas* item = row ? add(kind, spell, row->ImageIcon) : nullptr;
    if (!item) return false;
    auto* timer = item->Find<D_TimerImage>("CDTimer");
    timer->setTag(spell);
    timer->setVisible(false);
    return true;
}

void BattleStrips::_fillListBoxSoldier() {
    if (!m_units->GetTemplate()) return;
    const int room = roomIn(m_units);
    while (m_units->Count() < room) {
        D_Canvas* row = m_units->Append();
        if (!row) return;
        D_Canvas* item = itemIn(row);
        setEmpty(item);
        item->SetTouchEnable(false);
        showFilled(item, false);
    }
}

// --- The chosen item

void BattleStrips::tap(D_Control* control) {
    auto* item = static_cast<D_Canvas*>(control);
    if (isBarred(item)) return void(checkSendHero(uint32_t(idOf(item))));  // shows why
    SelectItem(item);
    field()->acceptTaps();
    // Spells that the mode gives are cast at once, since they need no position.
    if (m_choice.kind == SelectBossMagic) m_castAtOnce();
}

bool BattleStrips::checkSendHero(uint32_t hero) {
    constexpr uint32_t TextFamily = 44210, TextEnough = 44211;
    const int refusal = refusalOf(hero);
    if (refusal == MayGo) return true;
    say(refusal == EnoughHaveGone ? TextEnough : TextFamily);
    return false;
}

void BattleStrips::clearSelection() {
    if (D_Canvas* old = m_choice.item) showChosen(old, false);
    m_choice = {};
}

void BattleStrips::SelectItem(D_Canvas* item) {
    clearSelection();
    m_choice = {.item = item, .kind = kindOf(item), .id = idOf(item)};
    showChosen(item, true);
}

bool BattleStrips::chooseSpell(uint16_t spell) {
    for (int i = 0; i < m_spells->Count(); ++i) {
        D_Canvas* item = itemAt(m_spells, i);
        if (idOf(item) != spell) continue;
        SelectItem(item);
        return true;
    }
    return false;
}

void BattleStrips::_autoSelectNext() {
    for (int i = 0; i < m_units->Count(); ++i) {
        D_Canvas* item = itemAt(m_units, i);
        if (isEmpty(item)) break;  // only empty items follow
        if (!item->IsTouchEnable() || isBarred(item)) continue;
        SelectItem(item);
        return bringIntoView(i);
    }
    clearSelection();
}

// Scrolls to an item, as little as possible, if the strip is longer than the screen.
void BattleStrips::bringIntoView(int index) {
    constexpr float seconds = 0.2f;
    D_TableView* strip = m_units->table();
    const float itemWidth = m_units->GetTemplate()->getContentSize().width;
    // The strip's offset is 0 at its beginning, and negative further on.
    const float now = strip->getContentOffset().x, itemAtLeftEdge = -float(index) * itemWidth,
                itemAtRightEdge = itemAtLeftEdge - itemWidth + strip->getViewSize().width;
    const float next = std::clamp(now, itemAtLeftEdge, std::max(itemAtLeftEdge, itemAtRightEdge));
    if (next != now) strip->moveContentOffset({next, 0}, seconds);
}

void BattleStrips::showCount(int soldiers) {
    m_choice.item->Find<D_Label>("LabelNum")->SetText(timesText(soldiers));
}

void BattleStrips::spend() {
    D_Canvas* item = m_choice.item;
    if (!item) return;
    // The grey item of a spell stays, so that the others don't move just when the player taps them.
    if (isMagic(m_choice.kind)) setEmpty(item);
    if (m_choice.kind == SelectHero)
        markFighting(item);
    else
        grey(item);
    clearSelection();
    // A finger that is still on the map mustn't send the next unit.
    field()->ignoreFinger();
}

// --- Spells of one group wait for each other

void BattleStrips::coolDown(const T_MagicInfo& spell, std::optional<float> seconds) {
    for (int i = 0; i < m_spells->Count(); ++i) {
        D_Canvas* item = itemAt(m_spells, i);
        const T_MagicInfo* row = isEmpty(item) ? nullptr : magicTables().GetMagicInfo(uint16_t(idOf(item)));
        const bool waits = row && row->Coexist == spell.Coexist && row->SkillID != spell.SkillID;
        if (!waits) continue;
        auto* timer = item->Find<D_TimerImage>("CDTimer");
        item->SetTouchEnable(false);
        timer->setVisible(true);
        timer->setPercentage(100);
        if (seconds) timer->RunCDTime(*seconds, bind(this, &BattleStrips::_coolDownCallBack));
    }
}

void BattleStrips::_coolDownCallBack(D_Control* timer) {
    timer->setVisible(false);
    if (D_Canvas* item = timer->GetCanvas()) item->SetTouchEnable(true);
}

// --- Heroes on the field

int BattleStrips::indexOfHero(uint32_t hero) const {
    for (int i = 0; i < m_units->Count(); ++i) {
        D_Canvas* item = itemAt(m_units, i);
        if (idOf(item) == int(hero) && kindOf(item) == SelectHero) return i;
    }
    return -1;
}

void BattleStrips::showHealth(uint32_t hero, int maximum, int current) {
    const int index = indexOfHero(hero);
    if (index < 0) return;
    // If the hero still waits in the strip, the message is about another one: the defender's heroes may have
    // the same ids.
    D_Canvas* item = itemAt(m_units, index);
    if (item->IsTouchEnable()) return;
    auto* health = item->Find<D_ProgressEx>("ProgressHp");
    health->SetMaximum(maximum);
    health->SetContentValue(current);
    health->setVisible(current >= 1);
}

// If the strip is longer than the screen, the dead hero's item moves to its end.
void BattleStrips::showDead(uint32_t id) {
    const int index = indexOfHero(id);
    if (index < 0) return;
    const bool isLast = index == m_units->Count() - 1, allAreVisible = m_units->Count() <= roomIn(m_units);
    // In team battles, which begin at once, the server gives heroes other ids: `findFighter` can't be used.
    if (isLast || allAreVisible || look().beginsAtOnce) return showFallen(itemAt(m_units, index));
    const Hero* hero = LentHeroes::findFighter(id);
    if (!hero || !hero->GetHeroInfo()) return;
    const bool noneIsChosen = !m_choice.item;
    m_units->Remove(index);
    // Removes the fillers at the end, since dead heroes are placed there.
    for (int i = m_units->Count() - 1; i >= 0 && isEmpty(itemAt(m_units, i)); --i) m_units->Remove(i);
    showFallen(addPortrait(*hero));
    _fillListBoxSoldier();
    if (noneIsChosen) _autoSelectNext();  // if the number of heroes is limited, another one can be sent now
}
