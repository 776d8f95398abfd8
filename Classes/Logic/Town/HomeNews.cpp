#include "Classes/Logic/Town/HomeNews.h"

#include <array>
#include <vector>

namespace {

NewsRow& rowOf(News news) {
    static std::array<NewsRow, size_t(News::Count)> rows;
    return rows[size_t(news)];
}

std::vector<std::function<void()>>& signs() {
    static std::vector<std::function<void()>> all;
    return all;
}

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

void HomeNews::onRefreshSigns(std::function<void()> refresh) { signs().push_back(std::move(refresh)); }

void HomeNews::refreshSigns() {
    for (const auto& refresh : signs()) refresh();
}
