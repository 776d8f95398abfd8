// The Fog Road: a list of its valleys, each behind a door, and the map of one valley, on which the player
// starts a battle.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Dungeons/StarGifts.h"
#include "Classes/UI/Dungeons/ValleyDoors.h"
#include "Classes/UI/Dungeons/ValleyMap.h"

struct T_DungenInfo;

class DungenMainFrame : public FormBase {
public:
    DungenMainFrame() : FormBase("DungenMain.xml") {}
    static DungenMainFrame* Instance() { return single<DungenMainFrame>(); }

    void ShowDungeon(E_DungenGroupTab tab);  // opens the list of valleys
    void ShowFor(const ScreenTarget& target) override;
    void ShowSubByGroupId(int group);  // shows the map of a valley; the screen has to be open
    // Meant for the return from the screen with a reward. It isn't used.
    void ShowFromGetReward() { ShowFrame(); }
    void ShowFrame() override;
    void Update(float seconds);  // `seconds`: since the last call
    // Hides the button for a video.
    void ResetTapJoyStatus();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void explainIcons();      // lets a tap on an icon explain the icon's resource
    void resetForNewUser();   // forgets tab and valley if another player has logged in
    void showDoors(int tab);  // `tab`: an `E_DungenGroupTab`
    void showPage();          // the doors, or the map of `m_valley`
    void _updateTitle();
    void _updateAttempts();
    void refreshGifts();
    void takeReward(uint16_t valley, D_Control* gift);
    void animateGift(float seconds);
    const T_DungenGroup* valley() const;  // null while the doors are shown, and for an unknown id

    // --- One valley
    static constexpr uint16_t NoStage = 0;
    void _showSubDungen();
    void _selectDungen(uint16_t dungeon);  // shows the stage's rewards and buttons; `NoStage`: hides them
    void showSweepPrice(const T_DungenInfo& dungeon);
    void _doAttack();
    void setOut(uint16_t dungeon, bool revives);  // attacks; `revives`: dead heroes are revived first
    void _cleanClick();
    // Offers a ticket or a purchase. The window can close before the purchase.
    enum ForPurchase { StaysOpen, Closes };
    void addAttempts(ForPurchase window);
    void offerVideo(uint16_t dungeon);

    TabStrip m_tabs;
    ValleyDoors m_doors;
    ValleyMap m_map;
    StarGifts m_gifts;
    int m_tab = DungeonsNormal;
    uint16_t m_valley = 0;       // the open valley; 0: the doors are shown
    int64_t m_user = 0;          // the player for whom the tab and the valley were chosen
    float m_untilGiftMoves = 0;  // seconds
    bool m_offersVideo = false;  // whether the pages of elite and hard valleys offer a video
    // While a gift is requested, it is hidden. If the request ends, it is shown again unless the player has
    // got it.
    RequestLock m_giftLock{[this] {
        if (IsShow() && !m_giftLock.isTaken()) refreshGifts();
    }};
};
