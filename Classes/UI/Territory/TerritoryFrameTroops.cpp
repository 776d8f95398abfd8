// The line-ups on the map of the war for territory: those of the player, and those of other members of his
// guild with their names.
#include <algorithm>
#include <utility>

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/UI/Territory/TerritoryFrame.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/base/FormatText.h"

using engine::Point;
using War = ConsortiaTerritoryMgr;

namespace {

constexpr float InFront = -26;  // line-ups are drawn this far in front of their fort, in units of layouts

War& war() { return *War::Instance(); }

// Whether one of the player's line-ups is at this fort.
bool standsAt(int index, int fort) {
    const TerritoryLineup* lineup = war().GetTerritoryLineup(index);
    return lineup && war().GetTeamMoveTime(index) <= 0 && lineup->fort == fort;
}

// Returns the place of one of the player's line-ups in front of its fort. If several are there, they are
// beside each other.
Point placeOfOwn(int index, int fort) {
    // How far each line-up is to the right of the fort, if one, two or three are there.
    constexpr float places[][War::Lineups] = {{6}, {-22, 22}, {-46, -4, 34}};
    static_assert(std::size(places) == War::Lineups);
    int before = 0, all = 0;
    for (int i = 0; i < War::Lineups; ++i) {
        if (!standsAt(i, fort)) continue;
        ++all;
        if (i < index) ++before;
    }
    return {places[std::max(all, 1) - 1][before], InFront};
}

// Returns the place of another member's line-up: the first one is in front of the fort, the others are at its
// sides, two in each row. `number` counts from 0.
Point placeOfMember(size_t number) {
    constexpr float aside = 96, nextRow = 52;
    if (!number) return {0, InFront};
    const bool isLeft = number % 2;
    return {isLeft ? -aside : aside, -nextRow * float((number - 1) / 2)};
}

}  // namespace

void TerritoryFrame::showOwnLineups(float seconds) {
    for (int i = 0; i < War::Lineups; ++i) {
        const TerritoryLineup* lineup = war().GetTerritoryLineup(i);
        Ty_UI_Troop& troop = m_ownTroops[size_t(i)];
        if (lineup && lineup->fort)
            troop.update(seconds, *lineup, war().GetTeamMoveTime(i), placeOfOwn(i, lineup->fort), m_widgets);
        else
            troop.hide();
    }
}

// At a fort, line-ups of the same member are drawn as one.
void TerritoryFrame::showMemberLineups(float seconds) {
    std::map<int, std::vector<int64_t>> standing;  // the members at each fort
    size_t shown = 0;
    for (const War::MemberLineup& member : war().memberLineups()) {
        Point beside{};
        if (member.secondsLeft() <= 0) {
            const int fort = member.lineup.destination();
            std::vector<int64_t>& there = standing[fort];
            if (std::ranges::count(there, member.userId)) continue;
            bool isOwnThere = false;  // if true, the place in front of the fort is taken
            for (int i = 0; i < War::Lineups; ++i) isOwnThere |= standsAt(i, fort);
            beside = placeOfMember(there.size() + isOwnThere);
            there.push_back(member.userId);
        }
        if (shown == m_memberTroops.size())
            m_memberTroops.emplace_back(this, m_map->content()->Find<D_Canvas>("CanvasFort"), "CanvasComrade",
                                        engine::formatText("%d_Comrade", int(shown)));
        Ty_UI_Troop& troop = m_memberTroops[shown++];
        troop.setName(nameOf(member.userId));
        troop.update(seconds, member.lineup, member.secondsLeft(), beside, m_widgets);
    }
    for (; shown < m_memberTroops.size(); ++shown) m_memberTroops[shown].hide();
}

// --- The members' names

std::string TerritoryFrame::nameOf(int64_t userId) {
    constexpr int firstPage = 0;
    const auto known = m_names.find(userId);
    if (known != m_names.end()) return known->second;
    // The names are requested once each time the map opens. `setMemberNames` requests the other pages.
    if (!std::exchange(m_namesAsked, true)) RequestConsortiaMember(Guild::record().guildId, firstPage);
    return "";
}

void TerritoryFrame::setMemberNames(const MSG_RESP_CONSORTIAMEMBER& m) {
    if (!IsShow() || m.guildId != Guild::record().guildId) return;
    const auto members = Message::entries(m.members, m.count);
    for (const auto& member : members) m_names[member.userId] = text(member.name);
    if (!members.empty() && int(m_names.size()) < m.total) RequestConsortiaMember(m.guildId, m.page + 1);
}
