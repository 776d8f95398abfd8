// The window of one soul arm: its values, its upgrades, and its refined values (SoulArmsRefine.cpp).
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;
class Hero;
struct SoulArmsBaseInfo;

enum E_SoulArmsInfoFrameTab { SoulArmsTabInfo = 0, SoulArmsTabUpgrade = 1, SoulArmsTabRefine = 2 };

class SoulArmsInfoFrame : public FormBase, public Refreshable {
public:
    SoulArmsInfoFrame() : FormBase("SoulArmsInfo.xml") {}
    static SoulArmsInfoFrame* Instance() { return single<SoulArmsInfoFrame>(); }

    // Open the window for a soul arm: the first function on the tab with its values, the second one on any
    // tab.
    void ShowSoulArmsInfo(const SoulArmsBaseInfo* kind) { ShowSoulArmsUpdateInfo(kind, SoulArmsTabInfo); }
    void ShowSoulArmsUpdateInfo(const SoulArmsBaseInfo* kind, E_SoulArmsInfoFrameTab tab);
    // Open the soul arm that the hero wears, if the player has the Heirloom Smithy.
    void ShowSoulArmsUpgradeInfo(const Hero* hero) { showOf(hero, SoulArmsTabUpgrade); }
    void ShowSoulArmsRefineInfo(const Hero* hero) { showOf(hero, SoulArmsTabRefine); }
    void ChangeTab(E_SoulArmsInfoFrameTab tab);
    void Refresh() override;
    void ShowUpgradeEffect();    // called after an upgrade
    void Update(float seconds);  // called regularly: counts `m_protect` down by the seconds that have passed

    // --- Refining
    void RequestRefreshAttribute(E_RefineSoulArms payment);  // requests new values without a question
    // Asks for the price where sparks are needed, then requests new values. If a good value isn't locked, the
    // player has agreed to lose it.
    void RequestRefreshAttributeByAlert(E_RefineSoulArms payment);
    void RespSoulArmsRefreshAttribute();  // called when the request was answered, even if it was refused

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    const SoulArmsInfoNode* arms() const;  // the player's soul arm; null if he doesn't have it
    const SoulArmsBaseInfo* kind() const;
    void showOf(const Hero* hero, E_SoulArmsInfoFrameTab tab);
    void showTab();
    void _initSoulArmsInfo();         // shows the values of the soul arm on all tabs
    void _initSoulArmsUpgradeInfo();  // shows its next level
    void turn(int step);              // shows the player's next soul arm (1), or the previous one (-1)
    void upgradeClick();

    // --- SoulArmsRefine.cpp
    void initRefining();
    void clearRefining();        // resets the refining when its tab closes
    void rememberValues();       // stores the values in `m_before`
    void _updateRefineCanvas();  // shows the values, their locks and the prices
    void _updateRefineBtn();     // shows the prices, and whether new values can be drawn now
    std::vector<int>& locks();   // places of the locked values
    int lockPrice();             // the price of all locks, in sparks
    void _lockClickEvt(int place);
    bool _isHighQualityNotLock();                // whether a good value isn't locked
    void refineClick(E_RefineSoulArms payment);  // if a good value would be lost, asks first
    void loadLocks();
    void saveLocks();

    uint16_t m_id = 0;  // the soul arm that is shown
    E_SoulArmsInfoFrameTab m_tab = SoulArmsTabInfo;
    TabStrip m_tabs;
    PagedText m_skillText;
    Effects m_upgraded;  // effects on an upgraded soul arm

    // --- Refining
    D_ListBox* m_values = nullptr;
    LocalData_SoulArmsLock m_locks;  // the places of locked values, by soul arm
    RequestLock m_refineRequest{[this] {
                                    if (IsShow() && m_tab == SoulArmsTabRefine) _updateRefineBtn();
                                },
                                RequestLock::Pays};
    float m_protect = 0;                 // seconds for which no new values can be drawn, after a good one
    std::array<uint16_t, 6> m_before{};  // the values before the last request, to see which ones change
    Effects m_stars, m_refined;          // effects on good values, and on changed ones
};
