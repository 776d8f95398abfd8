// The guild's members and applicants, and what officers can do with them.
#pragma once

#include <cstdint>
#include <set>
#include <span>
#include <string>

#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Pager.h"

struct MSG_RESP_CONSORTIAMEMBER;
struct MSG_RESP_CONSORTIAMEMBER_TEMP;
struct MSG_RESP_CONSORTIAAUTHUSER;
class D_Canvas;
class D_ListBox;
class MyConsortiaFrame;

class GuildMembers {
public:
    void attach(MyConsortiaFrame* frame);
    void setText();
    void reset();
    void openMembers() { open(false); }
    void openApplicants() { open(true); }
    // `load` requests the lists of members and applicants if they are empty. After a change, `reload`
    // requests the members again, and `reloadApplicants` the applicants.
    void load();
    void reload();
    void reloadApplicants();
    void hideMenus();
    // Whether this player is a vice leader. False if the page with him wasn't shown yet.
    bool isVice(int64_t userId) const { return m_vices.contains(userId); }

    // Shows the page of members that has arrived, in place of the last one.
    void AppendItems_Member(const MSG_RESP_CONSORTIAMEMBER& message);
    void Server_RespConsortiaAuthUser(const MSG_RESP_CONSORTIAAUTHUSER& message);

private:
    struct Person {  // a member or an applicant
        int64_t userId = 0;
        std::string name = {};
        uint8_t job = 0;  // a `GuildJob`
        bool applies = false;
    };
    void open(bool applicants);
    bool mayDecide() const;  // whether the player may still decide about `m_chosen`
    void showButtons();
    void showCount();
    void addMember(const MSG_RESP_CONSORTIAMEMBER_TEMP& member);
    void manage(bool on);  // sets `m_manages`
    void openMenu(const Person& person, D_Canvas* row);
    void showOwnButton(D_Canvas* row) const;
    struct MenuEntry {
        const char *menu, *button;  // names in the layout
        uint32_t text;              // id of a text
        void (GuildMembers::*chosen)();
    };
    static std::span<const MenuEntry> menuEntries();
    // The choices in the menus, for `m_chosen`.
    void visit();
    void befriend();
    void talk();
    void sendAway();
    void handOver();
    void dismissVice();
    void makeVice();

    MyConsortiaFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox *m_members = nullptr, *m_applicants = nullptr;
    Pager m_pager, m_applicantPager;
    InnerPop m_officersMenu, m_usualMenu;
    Person m_chosen;            // the person whose menu was opened last
    std::set<int64_t> m_vices;  // vice leaders on the pages that were shown
    bool m_manages = false;     // a tap on a member opens the officers' menu
};
