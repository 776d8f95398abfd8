// A list of players, each with a button that invites him into a room.
//
//     m_friends.attach(get<D_ListBox>("CanvsFriend.ListBoxFriend"), [this](int64_t user) { … });
//     m_friends.mayInvite = [this] { return hasRoom(); };
//     m_friends.show(InviteList::friends());             players who are online come first
//     m_friends.pollFriends();                           requests who is online every 5 seconds
//     m_guild.poll(8, [this] { … });                     or calls this every eight seconds
//     m_friends.update(InviteList::friends());           players keep their order
//     m_friends.setInvited(user, true);
//     m_friends.stopPolling();                           when the screen closes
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
    static std::vector<Invitee> friends();  // the player's friends

    // Called once. `invite` is called when the player taps a button.
    void attach(D_ListBox* list, std::function<void(int64_t userId)> invite);
    // Whether players can be invited now. After a change call `refresh`.
    std::function<bool()> mayInvite = [] { return true; };

    void show(std::vector<Invitee> people);
    // Updates the list. New players are added at the end.
    void update(const std::vector<Invitee>& people);
    void refresh();  // updates the rows

    // Players who enter the room without an invitation count as invited, too.
    void setInvited(int64_t userId, bool invited);
    void forgetInvited() { m_invited.clear(); }

    void pollFriends();
    void poll(float seconds, std::function<void()> ask);
    void stopPolling();
    bool isEmpty() const { return m_people.empty(); }

private:
    // The tag of an invite button: whether this player can be invited, or why not.
    enum Tag { Offline = 0, Free = 1, Invited = -2, NotNow = -4 };
    void fill(D_Canvas* row, const Invitee& person);
    Tag tagFor(const Invitee& person) const;

    D_ListBox* m_list = nullptr;
    std::function<void(int64_t)> m_invite;
    std::vector<Invitee> m_people;
    std::set<int64_t> m_invited;
};
