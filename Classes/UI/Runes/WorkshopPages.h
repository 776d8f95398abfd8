// The four pages of the workshop for lines and runes (`ComposeHeroPosyFrame`). Each class has a .cpp file of
// the same name.
#pragma once

#include <array>
#include <cstdint>
#include <set>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Runes/WorkshopPage.h"

// Makes a better line from four equal ones.
class LinesPage : public WorkshopPage {
public:
    LinesPage()
        : WorkshopPage({.making = "MainCanvs.CanvsTop",
                        .button = "ComposeCanvs",
                        .choice = "MainCanvs.PosyListCanvs",
                        .list = "ListBoxPosy",
                        .levels = 4}) {}
    void attach(ComposeHeroPosyFrame& window) override;

private:
    Rows owned() override { return _initPosyItemList(); }
    int needed(const T_EquipmentLvlInfo&) const override;
    void choose(uint16_t id) override { _selPosyItem(id); }
    void forgetChoice() override { m_line = 0; }
    void showMaking() override { _PosyInitInfo(); }

    Rows _initPosyItemList();  // only returns the lines; `fillList` shows them
    void _selPosyItem(uint16_t id);
    void _PosyInitInfo();                        // fills the left side
    const T_EquipmentLvlInfo* composed() const;  // the better line; null: too few lines, or no higher level
    // Returns how many lines can be made from the player's lines and ink, and fit into the bag. If none,
    // shows why.
    int _ReflashMaxNum_PosyUpgrade() const;
    void composeClick();

    uint16_t m_line = 0;  // id of the chosen line
};

// Makes a better rune from several equal ones. Some runes also need an item.
class RunesPage : public WorkshopPage {
public:
    RunesPage()
        : WorkshopPage({.making = "RuneUpgradeCanvs.CanvsTop",
                        .button = "UpgradeBtn",
                        .choice = "RuneUpgradeCanvs.RunesListCanvs",
                        .list = "ListBoxRunes",
                        .levels = 7}) {}
    void attach(ComposeHeroPosyFrame& window) override;

private:
    Rows owned() override { return _InitRuneUpgradeItemList(); }
    int needed(const T_EquipmentLvlInfo& rune) const override;
    void choose(uint16_t id) override { _RunesSelPosyItem(id); }
    void forgetChoice() override { m_rune = 0; }
    void showMaking() override { _RunesInitInfo(); }

    Rows _InitRuneUpgradeItemList();  // only returns the runes; `fillList` shows them
    void _RunesSelPosyItem(uint16_t id);
    void _RunesInitInfo();  // fills the left side
    // Returns how many runes can be made from the player's runes, items and ink, and fit into the bag. If ink
    // or room is missing, says so.
    int _ReflashMaxNum_RunesUpgrade() const;
    void upgradeClick();

    uint16_t m_rune = 0;  // id of the chosen rune
};

// Makes a rune from the lines of a whole verse.
class ExchangePage : public WorkshopPage {
public:
    ExchangePage()
        : WorkshopPage({.making = "MeltingMainCanvs.CanvsTop_Exchange",
                        .button = "ComposeCanvs",
                        .choice = "MeltingMainCanvs.PosyListCanvs",
                        .list = "ListBoxPosy",
                        .levels = 5}) {}
    void attach(ComposeHeroPosyFrame& window) override;
    void hidePop() { m_pop.hide(); }

private:
    Rows owned() override;
    void choose(uint16_t id) override { _ExchangeSelPosyItem(id); }
    void forgetChoice() override { m_rune = 0; }
    void showMaking() override { _ExchangeInitInfo(); }

    void _ExchangeSelPosyItem(uint16_t id);
    void _ExchangeInitInfo();             // fills the left side
    int _ReflashMaxNum_Exchange() const;  // how many runes can be made from the lines, and fit into the bag
    bool hasRoomForRune() const;          // whether the bag has room for a rune; if not, tells the player
    void exchangeClick();
    void _ShowExchangeInfoPop();  // opens `m_pop`
    void exchange();              // makes as many runes as the player has chosen in `m_pop`

    uint16_t m_rune = 0;  // id of the rune that is made
    InnerPop m_pop;       // what the rune adds, and how many are made
    CountStepper m_count;
};

// Melts two lines of one level into a random one of that level.
class MeltingPage : public WorkshopPage {
public:
    MeltingPage()
        : WorkshopPage({.making = "MeltingMainCanvs.CanvsTop",
                        .button = "ComposeCanvs",
                        .choice = "MeltingMainCanvs.PosyListCanvs",
                        .list = "ListBoxPosy",
                        .levels = 5}) {}
    void attach(ComposeHeroPosyFrame& window) override;
    // The player is asked before good lines (`GoodLevel` in MeltingPage.cpp) are melted. `agreed` is called
    // if he agrees, and `restoreChoice` when the question has closed.
    void agreed();
    void restoreChoice();
    void forgetAll() { m_lines = m_asked = {}; }
    void showMade(uint16_t line);  // called with the new line after melting

private:
    Rows owned() override { return _InitMeltingPosyItemList(); }
    void choose(uint16_t id) override { _MeltingselPosyItem(id); }
    void forgetChoice() override { m_lines = {}; }
    void showMaking() override { _MeltinginitInfo(); }

    Rows _InitMeltingPosyItemList();  // only returns the lines; `fillList` shows them
    void _MeltingselPosyItem(uint16_t id);
    void _MeltinginitInfo();  // fills the left side
    // What the cell of the new line shows before melting. `Unknown`: a question mark, for two chosen lines.
    enum { Unknown = 0, Nothing = -1 };
    void _MeltingShowNewPosy(int id);  // `id`: the new line, `Unknown` or `Nothing`
    uint16_t anyChosen() const { return m_lines[0] ? m_lines[0] : m_lines[1]; }
    void meltClick();
    void melt();

    std::array<uint16_t, 2> m_lines{};  // ids of the chosen lines; 0: none
    std::array<uint16_t, 2> m_asked{};  // the lines to melt; if they are good, the player is asked first
    // Levels with a line whose stack in the bag is full. Lines of these levels can't be melted, since the new
    // line could be that one.
    std::set<int> m_fullLevels;
};
