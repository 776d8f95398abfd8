#include "Classes/UI/TeamRooms/InviteList.h"

#include <algorithm>

#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

enum : uint32_t { TextInvited = 31697 };
constexpr float PollSeconds = 5;
constexpr int PollTag = 31;  // tag of the action that polls

}  // namespace

std::vector<Invitee> InviteList::friends() {
    std::vector<Invitee> people;
    for (const FriendChatUserInfo& user : playerFriends->list())
        people.push_back({.userId = user.userId,
                          .name = text(user.name),
                          .power = user.battlePower,
                          .online = playerFriends->IsOnline(user.userId)});
    return people;
}

void InviteList::attach(D_ListBox* list, std::function<void(int64_t)> invite) {
    m_list = list;
    m_invite = std::move(invite);
}

void InviteList::show(std::vector<Invitee> people) {
    std::stable_partition(people.begin(), people.end(), [](const Invitee& person) { return person.online; });
    m_people = std::move(people);
    m_list->Build(int(m_people.size()));
    refresh();
}

void InviteList::update(const std::vector<Invitee>& people) {
    const auto find = [](auto& list, int64_t userId) {
        return std::find_if(list.begin(), list.end(),
                            [=](const Invitee& person) { return person.userId == userId; });
    };
    std::erase_if(m_people,
                  [&](const Invitee& person) { return find(people, person.userId) == people.end(); });
    for (const Invitee& person : people) {
        const auto known = find(m_people, person.userId);
        if (known == m_people.end())
            m_people.push_back(person);
        else
            *known = person;
    }
    if (m_list->Count() != int(m_people.size())) buildInPlace(m_list, int(m_people.size()));
    refresh();
}

void InviteList::refresh() {
    for (size_t i = 0; i < m_people.size(); ++i)
        fill(m_list->Data(int(i))->Find<D_Canvas>("ItemCanvs"), m_people[i]);
}

void InviteList::setInvited(int64_t userId, bool invited) {
    if (invited)
        m_invited.insert(userId);
    else
        m_invited.erase(userId);
    if (m_list) refresh();
}

InviteList::Tag InviteList::tagFor(const Invitee& person) const {
    if (!person.online) return Offline;
    if (m_invited.contains(person.userId)) return Invited;
    return mayInvite() ? Free : NotNow;
}

void InviteList::fill(D_Canvas* row, const Invitee& person) {
    const Tag tag = tagFor(person);
    for (const char* part : {"BkgImgCanvs.BkgImgCanvs_L", "BkgImgCanvs.BkgImgCanvs_R", "NameImg"})
        row->Find(part)->SetGray(!person.online);
    row->SetPicture("NameImg", defaultFace(person.userId));
    row->SetText("NameLabel", person.name);
    row->SetText("BattlePowerCanvas.LabelNum", std::to_string(person.power));
    auto* button = row->Find<D_Canvas>("InviteCanvs");
    button->SetText("Label", tag == Invited ? TextInvited : Texts::Invite);
    onTapFor(person.userId, button, this, [this, user = person.userId] { m_invite(user); });
    button->setTag(tag);
    button->Find("Img")->SetGray(tag != Free);
    button->SetTouchEnable(tag == Free);
}

void InviteList::pollFriends() {
    const auto ask = [] { RequestFriendStatus(StatusOfFriends); };
    ask();
    poll(PollSeconds, ask);
}

void InviteList::poll(float seconds, std::function<void()> ask) {
    stopPolling();
    Action* again = RepeatForever::create(Sequence::create(
        {Delay::create(seconds), Call::create(bind(this, [ask = std::move(ask)] { ask(); }))}));
    again->setTag(PollTag);
    m_list->run(again);
}

void InviteList::stopPolling() { m_list->stopActions(PollTag); }
