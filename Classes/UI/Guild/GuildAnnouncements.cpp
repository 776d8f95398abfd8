#include "Classes/UI/Guild/GuildAnnouncements.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using News = MSG_RESP_CONSORTIACHATBRO;

namespace {

enum : uint32_t {
    TextLeadsTheClub = 36045,
    TextNightBegins = 992511,
    TextYouLead = 992504,
    TextHeld = 992754,
    TextGotThrough = 992755,
    TextKnocks = 992507,
    TextStays = 992512,
    TextWelcome = 36176
};

// The guild's state when its record changed last, to notice what is new.
struct Before {
    int32_t guild = 0;   // its id; 0 until the first record
    int64_t leader = 0;  // the leader at the beginning of the vote
    bool voting = false;
    uint16_t night = 0;  // number of the night that is being fought
};
PerAccount<Before> before;

void call(const std::string& text) { scrollingNotices->callOut(text); }

void announceLeader(const News& m) {
    if (m.secondId == GetMainPlayer()->GetUserId())
        call(GetTextInfo(TextYouLead));
    else
        call(formatText(GetTextInfo(TextLeadsTheClub), text(m.secondName)));
}

// Announces that a night's defence begins, if the message has a name, or else how it has ended. The member
// who has started the defence only gets the announcement of its end.
void announceDefence(const News& m) {
    if (const std::string name = text(m.name); !name.empty()) {
        if (m.userId != GetMainPlayer()->GetUserId()) call(formatText(GetTextInfo(TextNightBegins), name));
    } else if (const uint16_t night = std::exchange(before->night, uint16_t(0))) {
        call(GetTextInfo(m.defendLevel > night ? TextHeld : TextGotThrough));
    }
}

void followRecord() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    const bool votes = Guild::isMember() && guild.voting;
    const bool votedBefore = std::exchange(before->voting, votes);
    const int32_t guildBefore = std::exchange(before->guild, guild.guildId);
    // The player has just joined a guild, not founded one.
    if (guildBefore == NoGuild && Guild::isMember() && !Guild::isLeader()) say(TextWelcome);
    if (Guild::isNightOn()) before->night = guild.defendRecordLevel;
    if (votes && !votedBefore) {
        before->leader = guild.leaderId;
        RequestConsortiaVoteInfo(0);  // the answer says whether the player has voted already
    }
    const bool voteIsOver = votedBefore && !votes && guildBefore == guild.guildId;
    if (voteIsOver && before->leader == guild.leaderId)
        call(formatText(GetTextInfo(TextStays), text(guild.leaderName)));
}

}  // namespace

void InstallGuildAnnouncements() {
    Guild::applicantCame.listen([](const std::string& name) {
        if (!g_bKeepQuiet) say(formatText(GetTextInfo(TextKnocks), name));
    });
    GuildNews::onRecord(followRecord);
    GuildNews::onEach([](const News& m) {
        if (m.kind == News::NewLeader) announceLeader(m);
        if (m.kind == News::DefendValues) announceDefence(m);
    });
}
