// The page of events: notices and games that the server announces, and tabs that open screens of other
// features. Some games are played on this page, see ActivityPanels.h.
#pragma once

#include <memory>

#include "Classes/Logic/Activity/Activities.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Common/RewardFlights.h"
#include "Classes/Widgets/PictureCache.h"

class ActivityPanel;
class D_ListBox;
class D_ScrollView;
class QZScrollLabel;

// The tabs that open screens of other features, which set them with `ActivityExFrame::lead`.
enum ActivityLinkTab { WellTab = 2, SlotsTab = 3 };
struct ActivityLink {
    uint32_t name = 0;  // the id of a text
    std::string screen = {};
    std::function<bool()> hasNews = {};
};

class ActivityExFrame : public FormBase, public Refreshable {
public:
    static ActivityExFrame* Instance() { return single<ActivityExFrame>(); }
    static void lead(ActivityLinkTab tab, ActivityLink to);

    void Show() override;  // requests the events anew
    void Close(bool animated = false) override;
    void Refresh() override;
    void onBackKey() override;
    void Update();  // updates how much time is left
    void refreshLinkTabs();

    // `type`: an `ActivityType`. `mark`: the number of the notice or game. `seen` 0: it gets a red dot.
    void SetHitFlag(uint8_t type, uint8_t mark, uint8_t seen);
    void end(int mark);             // closes the page, since this game is over
    void recordChanged(int mark);   // redraws this game if it is chosen
    bool isChosen(int mark) const;  // whether the page is open, and this game is chosen
    void fly(const std::vector<RewardFlights::Flight>& flights, std::function<void()> arrived = {});

    void Server_RespAcInfo(const MSG_RESP_AC_INFO& message);        // downloads the notices if new or missing
    void Server_RespAcOutline(const MSG_RESP_AC_OUTLINE& message);  // adds entries to the lists
    void Server_RespAcNotice(const MSG_RESP_AC_TAG_NOTICE& message);
    void Server_RespAcNotticeReward(const MSG_RESP_AC_NOTICE_GAIN& message);

    // For the panels of the games.
    D_Canvas* canvasOf(ActivityKind kind) const;
    void setTitle(const std::string& title);
    void showBack(bool shown);
    void showInfoButton(bool shown);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    friend class BaseFrame;
    ActivityExFrame();
    ~ActivityExFrame() override;

    void tabClick(int tab);
    void selectType(int type);
    void selectMark(int mark);
    void reflashSel();  // shows the chosen entry
    void reflashGame();
    void reflashRed();  // updates the red dots
    void reflashTimes();
    void showInfo(bool shown);
    void _playClick(D_Control*);

    // Notices
    void readDocument(const std::string& document);
    void reflashNotice();
    void showNoticeParts(const ActivityNotice& notice);
    void noticeClick();

    TabStrip m_tabs;
    int m_types[2] = {-1, -1};  // the entry types of the first two tabs; -1: none
    // Whether the chosen game opens with its first page.
    bool m_beginsAnew = false;
    D_ListBox* m_entries = nullptr;
    engine::Ptr<QZScrollLabel> m_info;
    engine::Ptr<D_ScrollView> m_notice;
    PictureCache m_pictures;
    RewardFlights m_flights;
    std::unique_ptr<ActivityPanel> m_panels[ActivityKinds];
};
