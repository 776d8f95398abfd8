// News of the player's guild, which the server sends to all members. First the guild's record is updated,
// then the feature is called that has registered for this kind of news:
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
// Sets the function that handles a kind of news. Each kind has a single function.
void on(MSG_RESP_CONSORTIACHATBRO::Kind kind, Handler handler);
// Adds a function that is called for all kinds of news, after the handler of the kind.
void onEach(Handler handler);

// Called each time the server has sent the guild's record, when the player leaves his guild, and when he has
// to wait before he may join one. `member`: whether he is in a guild.
void onMembership(std::function<void(bool member)> changed);

// The player has left his guild, or was removed from it.
inline Signal<> left;

// The guild that the player has applied to last is full, whatever the lists show.
inline Signal<> wasFull;

// Called after each change by `Guild::edit`.
void onRecord(std::function<void()> changed);

// --- For `Guild`: these call the functions that were added above
void tell(const MSG_RESP_CONSORTIACHATBRO& news);
void tellMembership(bool member);
void tellRecord();

// Kinds of news whose feature hasn't registered a handler.
std::vector<MissingRow> missing();

}  // namespace GuildNews
