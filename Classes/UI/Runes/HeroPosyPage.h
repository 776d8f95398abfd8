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
    void attach(BaseFrame* frame, D_Canvas* page);
    // Null hides the page.
    void show(const Hero* hero);
    void RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer);

private:
    enum SubTab { Lines = 0, Rune = 1 };
    static constexpr int Slots = 4;
    static constexpr int NoSlot = -1;
    static std::string teaches(const T_EquipmentLvlInfo& row);
    static std::string lockedTip(const Hero& hero);
    static bool canWrite(const Hero& hero);
    // Returns the row of the hero's versecraft `more` levels above his own; null if there is none, or if he
    // can't have lines and runes.
    static const T_InscriptionLvlInfo* levelOf(const Hero& hero, int more = 0);
    void attachMenus();  // menus for the lines and the rune that the hero has
    void attachInfo();
    const Hero* hero() const;
    void _showPosyInfo();
    void showLevel(const T_InscriptionLvlInfo* level);
    void showLines(bool locked);
    void showRune(bool locked);
    void showSums(int attack, int hp, const std::string& tip);
    uint16_t itemIn(int slot) const;  // a line or a rune, whichever the open tab shows; 0: none

    void _posyItemClickEvt(int slot);
    void hidePops();
    void showList(bool shown);
    void _showPosyItemList(int slot);
    void fillCell(D_Canvas* cell, const T_EquipmentLvlInfo& row);
    int _getPriorityChosenPosy() const;
    void _goMelting();

    // --- PosyWriting.cpp
    enum MenuAction { MenuRemove = 0, MenuChange = 1, MenuInfo = 2, MenuRemoveAll = 3 };
    void _posyMenuClickEvt(int action);
    void removeAll();
    void _showPosyItemInfo(uint16_t item);
    void inlay();
    std::vector<uint16_t> replacedBy(const Hero& hero) const;
    void inlayRestOf(const T_EquipmentLvlInfo& first);
    void remove(int slot);
    static bool canTakeBack(uint16_t item);
    static bool _checkUninlay(uint16_t item);  // like `canTakeBack`; if false, tells the player why
    void _showUpgradePosy();
    void upgrade();

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    TabStrip m_tabs;
    SubTab m_tab = Lines;
    uint32_t m_hero = 0;
    int m_slot = NoSlot;  // the chosen slot
    int m_verse = 0;      // the verse of the line that was placed last on this page; 0: none
    uint16_t m_item = 0;  // the item whose details are open
    InnerPop m_menu, m_runeMenu, m_info, m_upgrade;
};
