// The mail box: reports of battles against the player's town, from which he can watch the replay or attack in
// return, and parcels to collect.
#pragma once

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

    // Shows whether the town was defended.
    static void sayResult(D_Label* label, const MSG_RESP_EMAILINFO_TEMP& mail);
    void showLosses(D_Canvas* item, const MSG_RESP_EMAILINFO_TEMP& mail);
    void forgetReports();
    void AppendItem(const MSG_RESP_EMAILINFO_TEMP& mail);
    void ReflashGoodsItems();
    void flyParcel(int32_t mail) { m_parcels.fly(mail); }
    void RemoveGoodsItem(int32_t mail);
    void ReflashGoodsEmailCount();
    void Refresh() override;
    void ResetAll();  // called before a new login
    // Whether this report was requested last.
    bool asksFor(int32_t report) const { return m_asked == report; }
    // Called with a `ReplayResult`. If the replay has ended, requests its report.
    void ReplayBack(int result);
    void Update(float seconds);                       // once a second
    void ReflashVelmoraFriendInfo(int64_t friendId);  // called when a friend's name or picture has arrived
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum Tab { Battles, Social, Goods };

    void choose(int tab);
    void showParcelsFirst();
    void showTimes();
    void showEmpty();

    void _listClick(D_Control*);
    void _itemClick(D_Control* row);
    void showOutcome(D_Canvas* item, const MSG_RESP_EMAILINFO_TEMP& mail);
    void askForReport(int32_t report);
    void _reportBtnClick(D_Control* button);
    void _replayBtnClick(D_Control* button);
    void _menuClick(D_Control* entry);
    void _attackRevive(bool revive);
    void hideMenu();

    TabStrip m_tabs;
    RaceGiftsPage m_races;
    ParcelPage m_parcels;
    D_ListBox* m_battles = nullptr;
    InnerPop m_menu;       // the menu of a report
    int32_t m_report = 0;  // the report whose menu is open
    int32_t m_replay = 0;  // the report whose battle is being replayed
    int32_t m_asked = 0;   // the report that was requested last
    // Whether the page of parcels may open by itself; false once a page was chosen.
    bool m_mayShowParcels = false;
};
