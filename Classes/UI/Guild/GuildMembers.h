// The guild's members and applicants, and what officers can do with them.
#pragma once

#include <set>
#include <string>

#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Pager.h"

struct MSG_RESP_CONSORTIAMEMBER;
struct MSG_RESP_CONSORTIAAUTHUSER;
class D_Canvas;
class D_ListBox;
class MyConsortiaFrame;
struct MSG_RESP_CONSORTIAMEMBER_TEMP;

class GuildMembers {
public:
    void attach(MyConsortiaFrame* frame);
    void setText();
    void reset();
    void open(bool applicants);
    // `load` requests the lists of members and applicants if they are empty. After a change, `reload`
    // requests the members again, and `reloadApplicants` the applicants.
    void load();
    void reload();
    void reloadApplicants();
    void hideMenus();
    bool isVice(int64_t userId) const { return m_vices.contains(userId); }

    void AppendItems_Member(const MSG_RESP_CONSORTIAMEMBER& message);
    void Server_RespConsortiaAuthUser(const MSG_RESP_CONSORTIAAUTHUSER& message);

private:
    struct Person {
        int64_t userId = 0;
        std::string name;
        uint8_t job = 0;
        bool applies = false;
    };
    bool mayDecide() const;  // whether the player may still decide about `m_chosen`
    void showButtons();
    void manage(bool on);
    void openMenu(const Person& person, D_Canvas* row);
    void showOwnButton(D_Canvas* row) const;
    void onChoice(const char* menu, const char* entry, void (GuildMembers::*choice)());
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
    Person m_chosen;
    std::set<int64_t> m_vices;  // vice leaders on the pages that were shown
    bool m_manages = false;
};
