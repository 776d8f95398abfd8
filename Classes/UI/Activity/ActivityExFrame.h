// The page of events: notices and games that the server announces, and tabs that open screens of other
// features. Some games are played on this page, see ActivityPanels.h.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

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
    std::function<bool()> hasNews = {};  // whether the tab has a red dot
};

class ActivityExFrame : public FormBase, public Refreshable {
public:
    static ActivityExFrame* Instance() { return single<ActivityExFrame>(); }
    // Sets the name of this tab, and the screen that it opens.
    static void lead(ActivityLinkTab tab, ActivityLink to);

    void Show() override;  // requests the events anew
    void Close(bool animated = false) override;
    void Refresh() override;
    void onBackKey() override;
    void Update();  // updates the text with the time that is left
    void refreshLinkTabs();

    // `type`: an `ActivityType`. `mark`: the number of the notice or game. `seen` 0: it gets a red dot.
    void SetHitFlag(uint8_t type, uint8_t mark, uint8_t seen);
    void end(int mark);             // closes the page, since this game is over
    void recordChanged(int mark);   // redraws this game if it is chosen
    bool isChosen(int mark) const;  // whether the page is open, and this game is chosen
    // Lets rewards fly away from this page, as `RewardFlights::start` does.
    void fly(const std::vector<RewardFlights::Flight>& flights, std::function<void()> arrived = {});

    void Server_RespAcInfo(const MSG_RESP_AC_INFO& message);        // downloads the notices if new or missing
    void Server_RespAcOutline(const MSG_RESP_AC_OUTLINE& message);  // adds entries to the lists
    void Server_RespAcNotice(const MSG_RESP_AC_TAG_NOTICE& message);
    void Server_RespAcNotticeReward(const MSG_RESP_AC_NOTICE_GAIN& message);

    // For the panels of the games.
    D_Canvas* canvasOf(ActivityKind kind) const;
    void setTitle(const std::string& title);
    void showBack(bool shown);        // the arrow that leads from a game's second page to its first
    void showInfoButton(bool shown);  // the button that opens the long text about the game

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    friend class BaseFrame;
    ActivityExFrame();
    ~ActivityExFrame() override;

    static const std::string Content;  // path of the controls that show the chosen entry

    ActivityPanel* panelOf(int mark) const;  // null for an event that isn't a game
    void tabClick(int tab);
    void selectType(int type);     // lists the entries of this type
    void selectMark(int mark);     // requests and shows this entry; if it isn't listed (or -1), the first one
    void reflashSel();             // shows the chosen entry
    void reflashGame();            // shows the chosen game, or a message until its data have arrived
    void showContent(bool ready);  // false: shows a message instead, until the server has answered
    void reflashRed();             // updates the red dots
    void reflashTimes();
    void showInfo(bool shown);  // the long text about a game, in place of its card
    bool isInfoShown() const;
    void _playClick(D_Control*);  // opens the game's own screen

    // Notices
    void readDocument(const std::string& document);  // stores and shows its notices
    void reflashNotice();                            // shows the chosen entry if it is a notice
    void showNoticeParts(const ActivityNotice& notice);
    void noticeClick();

    TabStrip m_tabs;
    int m_types[2] = {-1, -1};  // the entry types of the first two tabs; -1: none
    bool m_beginsAnew = false;  // the chosen game opens with its first page
    bool m_isListed = false;    // the whole list of events has arrived: until then, no tab is shown
    D_ListBox* m_entries = nullptr;
    engine::Ptr<QZScrollLabel> m_info;   // the long text about a game
    engine::Ptr<D_ScrollView> m_notice;  // the texts and pictures of a notice
    PictureCache m_pictures;
    RewardFlights m_flights;
    std::unique_ptr<ActivityPanel> m_panels[ActivityKinds];  // by kind
};
