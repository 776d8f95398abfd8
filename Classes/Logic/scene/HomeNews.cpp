#include "Classes/Logic/scene/HomeNews.h"

#include <array>
#include <vector>

#include "Classes/Platform/base/Signal.h"

namespace {

NewsRow& rowOf(News news) {
    static std::array<NewsRow, size_t(News::Count)> rows;
    return rows[size_t(news)];
}

Signal<> refreshed;

}  // namespace

void HomeNews::on(News news, NewsRow row) { rowOf(news) = std::move(row); }

bool HomeNews::waits(News news) {
    const NewsRow& row = rowOf(news);
    return row.waits && row.waits();
}

void HomeNews::open(News news, Building* building) {
    if (const NewsRow& row = rowOf(news); row.open) row.open(building);
}

std::string HomeNews::picture(News news) {
    const NewsRow& row = rowOf(news);
    return row.picture ? row.picture() : "ui/res/bag/box.png";
}

std::vector<std::string> HomeNews::missing() {
    // The rows have the order of `News`.
    constexpr const char* names[] = {"Recruit",      "TalentRefresh", "LimitedRecruit", "RecruitLottery",
                                     "Promotion",    "LostSoldiers",  "Race",           "SoulArms",
                                     "PetEggs",      "PetHatched",    "CampRewards",    "GuildNotices",
                                     "GuildRewards", "Achievements",  "Goblin",         "DefensiveBattle",
                                     "HeroBattle",   "TeamDungeon",   "TeamDefend"};
    static_assert(std::size(names) == size_t(News::Count));
    std::vector<std::string> rows;
    for (size_t i = 0; i < std::size(names); ++i)
        if (!rowOf(News(i)).waits) rows.push_back(names[i]);
    return rows;
}

void HomeNews::onRefreshSigns(std::function<void()> refresh) { refreshed.listen(std::move(refresh)); }

void HomeNews::refreshSigns() { refreshed(); }
