// The front door of the screens of guilds.
#pragma once

#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_CONSORTIAAUTHUSER;
struct MSG_RESP_CONSORTIAMEMBER;
struct MSG_RESP_CONSORTIAVOTEINFO;
struct MSG_RESP_RANKCONSORTIA;
struct MSG_RESP_RANKCONSORTIA_EX;

// Others who ask for lists of guilds or of members hear the answers, too: the ranking, and whoever looks for
// company.
namespace GuildLists {
inline Signal<const MSG_RESP_RANKCONSORTIA&> guilds;
inline Signal<const MSG_RESP_RANKCONSORTIA_EX&> seasons;
inline Signal<const MSG_RESP_CONSORTIAMEMBER&> members;
inline Signal<const MSG_RESP_CONSORTIAAUTHUSER&> visitors;
inline Signal<const MSG_RESP_CONSORTIAVOTEINFO&> votes;
}  // namespace GuildLists
