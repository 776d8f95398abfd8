#include "Classes/Logic/Guild/GuildNews.h"

#include <array>

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

std::array<GuildNews::Handler, News::KindCount> handlers;
std::vector<GuildNews::Handler> listeners;
std::vector<std::function<void(bool)>> members;
std::vector<std::function<void()>> records;

}  // namespace

void GuildNews::on(News::Kind kind, Handler handler) { handlers[kind] = std::move(handler); }
void GuildNews::onEach(Handler handler) { listeners.push_back(std::move(handler)); }
void GuildNews::onMembership(std::function<void(bool)> changed) { members.push_back(std::move(changed)); }

void GuildNews::onRecord(std::function<void()> changed) { records.push_back(std::move(changed)); }

void GuildNews::tellRecord() {
    for (const auto& changed : records) changed();
}

void GuildNews::tell(const News& news) {
    if (news.kind < handlers.size() && handlers[news.kind]) handlers[news.kind](news);
    for (const Handler& listener : listeners) listener(news);
}

void GuildNews::tellMembership(bool member) {
    for (const auto& changed : members) changed(member);
}

std::vector<MissingRow> GuildNews::missing() {
    constexpr std::pair<News::Kind, const char*> needed[] = {{News::BuffRaised, "GuildDomain"},
                                                             {News::BossOpened, "GuildBoss"},
                                                             {News::BossOver, "GuildBoss"},
                                                             {News::DomainBuilding, "GuildDomain"},
                                                             {News::HeroJoined, "GuildDomain"}};
    std::vector<MissingRow> rows;
    for (auto [kind, feature] : needed)
        if (!handlers[kind]) rows.push_back({feature, "guild news " + std::to_string(kind)});
    return rows;
}
