// People who could come into a room, each with a button that calls him.
//
//     m_friends.attach(get<D_ListBox>("CanvsFriend.ListBoxFriend"), [this](int64_t user) { … });
//     m_friends.open = [this] { return hasRoom(); };     whether anybody can be called now
//     m_friends.show(InviteList::friends());             who is playing comes first
//     m_friends.poll();                                  asks every five seconds who that is, until rest()
//     m_guild.poll(8, [this] { … });                     or somebody else
//     m_friends.update(InviteList::friends());           everybody keeps his row
//     m_friends.setInvited(user, true);
//
// A row of the list is <Canvas Name="ItemCanvs" … Style="base/invite_row.xml"/>.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Ref.h"

class D_Canvas;
class D_ListBox;

struct Invitee {
    int64_t userId = 0;
    std::string name;
    int64_t power = 0;
    bool online = false;
};

class InviteList : public engine::Ref {
public:
    static std::vector<Invitee> friends();

    void attach(D_ListBox* list, std::function<void(int64_t userId)> invite);
    std::function<bool()> open = [] { return true; };

    void show(std::vector<Invitee> people);
    // Newcomers stand at the end.
    void update(const std::vector<Invitee>& people);
    void refresh();  // the buttons

    // Also whoever came by himself.
    void setInvited(int64_t userId, bool invited);
    void forgetInvited() { m_invited.clear(); }

    void poll();
    void poll(float seconds, std::function<void()> ask);
    void rest();
    bool isEmpty() const { return m_people.empty(); }

private:
    enum Tag { Offline = 0, Free = 1, Invited = -2, NotNow = -4 };
    void fill(D_Canvas* row, const Invitee& person);
    Tag stateOf(const Invitee& person) const;

    D_ListBox* m_list = nullptr;
    std::function<void(int64_t)> m_invite;
    std::vector<Invitee> m_people;
    std::set<int64_t> m_invited;
};
