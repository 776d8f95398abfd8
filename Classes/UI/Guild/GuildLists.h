// Answers with lists of guilds or members, which several screens request.
#pragma once

#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_CONSORTIAAUTHUSER;
struct MSG_RESP_CONSORTIAMEMBER;
struct MSG_RESP_CONSORTIAVOTEINFO;
struct MSG_RESP_RANKCONSORTIA;
struct MSG_RESP_RANKCONSORTIA_EX;

// Sent for each of these answers, whichever screen has requested it.
namespace GuildLists {
inline Signal<const MSG_RESP_RANKCONSORTIA&> guilds;
inline Signal<const MSG_RESP_RANKCONSORTIA_EX&> seasons;  // results of the guilds in the last list
inline Signal<const MSG_RESP_CONSORTIAMEMBER&> members;
inline Signal<const MSG_RESP_CONSORTIAAUTHUSER&> applicants;
inline Signal<const MSG_RESP_CONSORTIAVOTEINFO&> votes;  // candidates for the leadership
}  // namespace GuildLists
