// The mail box: reports of battles against the player's town, from which he can watch the replay or attack in
// return, and parcels to collect.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Mail/ParcelPage.h"
#include "Classes/UI/Mail/RaceGiftsPage.h"

class D_Label;
class D_ListBox;
struct MSG_RESP_EMAILINFO_TEMP;

class EmailFrame : public FormBase, public Refreshable {
public:
    EmailFrame() : FormBase("email.xml") {}
    static EmailFrame* Instance() { return single<EmailFrame>(); }

    // --- Reports
    void forgetReports();                                  // empties the list of reports
    void AppendItem(const MSG_RESP_EMAILINFO_TEMP& mail);  // adds a report to the list
    // Whether this report was requested last, and the player has stayed on the page of reports since then.
    bool asksFor(int32_t report) const { return m_requested == report; }
    // Called with a `ReplayResult`. If the replay has ended, requests its report.
    void ReplayBack(int result);
    // Shows whether the town was defended.
    static void sayResult(D_Label* label, const MSG_RESP_EMAILINFO_TEMP& mail);
    static std::string ageText(int64_t seconds);  // "7h ago"
    static std::string lossText(int32_t amount);  // "-3100", or "0"

    // --- Parcels
    void ReflashGoodsItems();                                  // lists all parcels anew
    void flyParcel(int32_t parcel) { m_parcels.fly(parcel); }  // lets the parcel's contents fly to the bag
    void RemoveGoodsItem(int32_t parcel);
    void ReflashGoodsEmailCount();

    // --- All pages
    void Refresh() override;
    void ResetAll();                                  // empties the lists before a new login
    void Update(float seconds);                       // once a second
    void ReflashVelmoraFriendInfo(int64_t friendId);  // called when a friend's name or picture has arrived
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum Tab { Reports, Races, Parcels };

    void choose(int tab);
    void showParcelsFirst();
    void showTimes();  // updates how old the reports are
    void showEmpty();  // without reports, shows that there are none, or that they are being loaded

    void _listClick(D_Control*);
    void _listScroll(D_Control*);
    void _itemClick(D_Control* center);  // opens or closes the menu of a report
    void showOutcome(D_Canvas* item, const MSG_RESP_EMAILINFO_TEMP& mail);
    void showLosses(D_Canvas* item, const MSG_RESP_EMAILINFO_TEMP& mail);
    void askForReport(int32_t report);
    void _reportBtnClick(D_Control* button);
    void _replayBtnClick(D_Control* button);
    void _menuClick(D_Control* entry);  // visits the other player, or attacks him
    void _attackRevive(bool revive);    // attacks; `revive`: the player's dead heroes are revived first
    void hideMenu();

    TabStrip m_tabs;
    RaceGiftsPage m_races;
    ParcelPage m_parcels;
    D_ListBox* m_reports = nullptr;
    InnerPop m_menu;           // the menu of a report
    float m_offsetOfMenu = 0;  // how far the list was scrolled when the menu opened
    // Ids of the reports whose menu is open, whose battle is being replayed, and which is requested.
    static constexpr int32_t NoReport = 0;
    int32_t m_inMenu = 0, m_replayed = 0, m_requested = NoReport;
    // Whether the page of parcels may open by itself; false once a page was chosen.
    bool m_mayShowParcels = false;
};
