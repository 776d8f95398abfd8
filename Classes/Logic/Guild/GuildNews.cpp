#include "Classes/Logic/Guild/GuildNews.h"

#include <array>

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

std::array<GuildNews::Handler, News::KindCount> handlers;
Signal<const News&> each;
Signal<bool> membership;
Signal<> record;

}  // namespace

void GuildNews::on(News::Kind kind, Handler handler) { handlers[kind] = std::move(handler); }
void GuildNews::onEach(Handler handler) { each.listen(std::move(handler)); }
void GuildNews::onMembership(std::function<void(bool)> changed) { membership.listen(std::move(changed)); }
void GuildNews::onRecord(std::function<void()> changed) { record.listen(std::move(changed)); }

void GuildNews::tell(const News& news) {
    if (news.kind < handlers.size() && handlers[news.kind]) handlers[news.kind](news);
    each(news);
}

void GuildNews::tellMembership(bool member) { membership(member); }
void GuildNews::tellRecord() { record(); }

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
