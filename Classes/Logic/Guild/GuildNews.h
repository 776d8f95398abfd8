// The news of the player's guild: what everybody in it hears, and what comes of it. The guild's record is
// brought up to date first, then the feature is told whose kind of news it is:
//
//     GuildNews::on(MSG_RESP_CONSORTIACHATBRO::BuffRaised, [](const auto& news) { upgrade(news.value); });
#pragma once

#include <functional>
#include <vector>

#include "Classes/Net/GuildRecords.h"
#include "Classes/Platform/base/HubRow.h"
#include "Classes/Platform/base/Signal.h"

namespace GuildNews {

using Handler = std::function<void(const MSG_RESP_CONSORTIACHATBRO&)>;
void on(MSG_RESP_CONSORTIACHATBRO::Kind kind, Handler handler);
// After the kind's own, whatever it is: for a line in the chat, or the guild's hill while the player is
// there.
void onEach(Handler handler);

// The player is in a guild now; or in none, and what he had in the last one is to be forgotten.
void onMembership(std::function<void(bool member)> changed);

// The player has left, or has been sent away: what belongs to the guild stays behind.
inline Signal<> left;

// The one that the player has asked last has no room left, whatever the lists say.
inline Signal<> wasFull;

// The guild's record has changed, whatever the reason.
void onRecord(std::function<void()> changed);

// The guild's side.
void tell(const MSG_RESP_CONSORTIACHATBRO& news);
void tellMembership(bool member);
void tellRecord();

// Kinds that only their feature can deal with.
std::vector<MissingRow> missing();

}  // namespace GuildNews
