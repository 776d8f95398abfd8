// The page of the heroes' window for verses and runes: a hero has either up to four lines or one rune.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/TabStrip.h"

class BaseFrame;
class D_Canvas;
class Hero;
struct T_EquipmentLvlInfo;
struct T_InscriptionLvlInfo;

class HeroPosyPage {
public:
    // `page`: the canvas of this page in the layout of the heroes' window.
    void attach(BaseFrame* frame, D_Canvas* page);
    // Null hides the page.
    void show(const Hero* hero);
    // Called when the hero's lines or rune have changed. If a slot for a line is still empty, the page shows
    // the lines for it.
    void RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer);

private:
    enum SubTab { Lines = 0, Rune = 1 };
    // Slots count from 0; positions, in tables and messages, from 1. A rune is in the first slot.
    static constexpr int Slots = 4;
    static constexpr int NoSlot = -1;
    static constexpr int positionOf(int slot) { return slot + 1; }

    static std::string teaches(const T_EquipmentLvlInfo& row);  // returns a text with the name of the skill
    static std::string lockedTip(const Hero& hero);             // the text under locked slots
    static bool canWrite(const Hero& hero);                     // whether the hero can have versecraft
    // Return the table's row for the hero's versecraft, and for its next level. Null: there is none, or the
    // hero can't have versecraft.
    static const T_InscriptionLvlInfo* levelOf(const Hero& hero);
    static const T_InscriptionLvlInfo* nextLevelOf(const Hero& hero);
    void attachMenus();  // menus for the lines and the rune that the hero has
    void attachInfo();   // the pop-up with the details of a line or rune
    const Hero* hero() const;
    void _showPosyInfo();  // shows the open tab, and closes lists and pop-ups
    void showLevel(const T_InscriptionLvlInfo* level);
    // `locked`: the hero's versecraft doesn't allow lines or runes yet.
    void showLines(bool locked);
    void showRune(bool locked);
    void showSums(int attack, int hp, const std::string& tip);
    uint16_t itemIn(int slot) const;  // a line or a rune, whichever the open tab shows; 0: none

    void _posyItemClickEvt(int slot);  // opens the menu for the item in a slot, or the list for an empty slot
    void hidePops();                   // hides the pop-ups and the list
    void showList(bool shown);
    void _showPosyItemList(int slot);  // shows what the bag has for this slot
    void fillCell(D_Canvas* cell, const T_EquipmentLvlInfo& row);
    int _getPriorityChosenPosy() const;  // the verse (`Icon`) whose lines are listed first; 0: none
    void _goMelting();                   // opens the workshop

    // --- PosyWriting.cpp
    enum MenuAction { MenuRemove = 0, MenuChange = 1, MenuInfo = 2, MenuRemoveAll = 3 };
    void _posyMenuClickEvt(MenuAction action);
    void _showPosyItemInfo(uint16_t item);  // shows the details of a line or rune
    void inlay();                           // gives the hero the item whose details are open
    // Returns the hero's lines or rune that `inlay` replaces.
    std::vector<uint16_t> replacedBy(const Hero& hero) const;
    // If the bag has all other lines of the verse of `first` at the same level, gives them to the hero, too.
    void inlayRestOf(const T_EquipmentLvlInfo& first);
    void remove(int slot);                     // puts the line or rune back into the bag
    void removeAll();                          // puts back all lines or the rune, as far as the bag has space
    static bool canTakeBack(uint16_t item);    // whether the bag has space for `item`; true for 0
    static bool _checkUninlay(uint16_t item);  // like `canTakeBack`; if false, tells the player why
    void _showUpgradePosy();                   // shows the next level of versecraft, and its price
    void upgrade();                            // raises the hero's versecraft

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    TabStrip m_tabs;
    SubTab m_tab = Lines;
    uint32_t m_hero = 0;  // the hero's object id
    int m_slot = NoSlot;  // the chosen slot
    int m_verse = 0;      // the verse (`Icon`) of the line that was placed last on this page; 0: none
    uint16_t m_item = 0;  // the item whose details are open
    InnerPop m_menu, m_runeMenu, m_info, m_upgrade;
};
