// The strips of the battle screen: an item for each hero, kind of soldier and spell that the player has in
// the battle. A tap on the map sends the chosen one. Items that were used stay, and are greyed or marked.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "Classes/Widgets/D_Canvas.h"

class D_ListBox;
class Hero;
struct T_MagicInfo;

// What an item stands for. `SelectBossMagic`: a spell that the mode gives.
enum E_BattleFrame_SelecteType { SelectSoldier = 0, SelectHero = 1, SelectMagic = 2, SelectBossMagic = 3 };

class BattleStrips : public engine::Ref {
public:
    struct Choice {
        engine::Weak<D_Canvas> item;  // null: nothing is chosen
        E_BattleFrame_SelecteType kind = SelectSoldier;
        int id = 0;  // kind of soldier, object id of a hero, or spell
    };
    static constexpr const char* SoldierBackground = "ui/res/head_bk_soldier.png";

    // Call it once, in _initUI. `castAtOnce` is called when the player taps a spell that the mode gives.
    void attach(D_ListBox* units, D_ListBox* spells, std::function<void()> castAtOnce);
    void clearUnits();
    void clear();

    // --- Adding items. False if the tables have no such unit or spell.
    bool addHero(const Hero& hero, bool canBeSent);  // a hero who can't be sent is grey
    bool addSoldiers(uint16_t kind, int count);
    bool addSpell(uint16_t spell, E_BattleFrame_SelecteType kind);
    void _fillListBoxSoldier();  // fills the visible rest of the strip of units with empty items

    // --- The chosen item
    const Choice& choice() const { return m_choice; }
    void SelectItem(D_Canvas* item);
    bool chooseSpell(uint16_t spell);  // false if there is no unused item for it
    void _autoSelectNext();            // chooses the first unit that can still be chosen
    void showCount(int soldiers);      // how many are left of the chosen kind
    void spend();                      // marks the chosen item as used; then none is chosen

    // Whether the mode lets this hero fight now. If not, a message says why.
    static bool checkSendHero(uint32_t hero);

    // --- While the battle runs
    // Lets the other spells of this spell's group wait for `seconds`. Without `seconds` they wait until the
    // next call, and their clocks stand still.
    void coolDown(const T_MagicInfo& spell, std::optional<float> seconds = {});
    void showHealth(uint32_t hero, int maximum, int current);
    void showDead(uint32_t hero);

private:
    // Both add an item, and return null if they can't.
    D_Canvas* add(E_BattleFrame_SelecteType kind, int id, const std::string& picture);
    D_Canvas* addPortrait(const Hero& hero);
    int indexOfHero(uint32_t hero) const;  // in the strip of units; -1: none
    void tap(D_Control* control);
    void clearSelection();
    void bringIntoView(int index);             // scrolls to this item in the strip of units
    void _coolDownCallBack(D_Control* timer);  // called when a spell has waited long enough

    D_ListBox *m_units = nullptr, *m_spells = nullptr;
    std::function<void()> m_castAtOnce;
    Choice m_choice;
};
