#include "Classes/Logic/Start/InfoFeeds.h"

#include <json/value.h>
#include <tinyxml2.h>

#include <cstdlib>
#include <ctime>
#include <string_view>
#include <utility>
#include <vector>

#include "Classes/Data/StaticDB.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/JsonValues.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/FormatText.h"
#include "engine/base/Time.h"
#include "engine/net/Http.h"

using engine::formatText;
using tinyxml2::XMLElement;

namespace {

constexpr double ShopPause = 60'000, ActivityPause = 5'000;  // ms
constexpr size_t ShortestPromotion = 10;                     // bytes
constexpr int IconContent = 2;                               // a `T_ActivityContent::Type`

using Completion = void (InfoFeeds::*)(const std::string& body);

// The header that requests documents in the player's language: the short name at the end of its text file,
// such as "de" in "text_de.xml".
std::string languageHeader() {
    const T_LangInfo* language = textTables().GetLangInfo(g_Lang);
    const std::string file = language ? language->file : "text_en.xml";
    const size_t begin = file.rfind('_') + 1;
    return "Accept-Language: " + file.substr(begin, file.rfind('.') - begin);
}

void ask(const std::string& url, Completion complete) {
    engine::HttpRequest request{url};
    request.headers = {languageHeader()};
    engine::fetch(request, [complete](const engine::HttpResponse& response) {
        if (response.ok()) (InfoFeeds::Instance()->*complete)(response.body);
    });
}

// Adds the time to an address, so that no old copy of the document is returned. `separator` is "&" if the
// address already has parameters, else "?".
std::string withClock(const std::string& address, const char* separator) {
    return address + separator + "rnd_t=" + std::to_string(GetMainPlayer()->GetServerTime2());
}

// Reads a product. False if the element lacks its id or its name. Unless it has all of `pc_point`,
// `pc_free_point` and `pc_flag`, the product gets neither points nor prices.
bool _initShopItem(const Json::Value& element, T_CashShopInfo& product) {
    product.pc_id = int32_t(jsonAnyInt(element, "pc_id"));
    product.pc_name = jsonAnyText(element, "pc_name");
    if (product.pc_id == 0 || product.pc_name.empty()) return false;
    if (!element.isMember("pc_point") || !element.isMember("pc_free_point") || !element.isMember("pc_flag"))
        return true;
    product.pc_point = uint32_t(jsonAnyInt(element, "pc_point"));
    product.pc_free_point = int32_t(jsonAnyInt(element, "pc_free_point"));
    product.pc_flag = uint8_t(jsonAnyInt(element, "pc_flag"));
    if (!element.isMember("pcc_price_usd")) return true;
    product.Price = float(jsonAnyFloat(element, "pcc_price_usd"));
    std::vector<std::string> prices, parts;
    SplitStdString(jsonAnyText(element, "pcc_price_cfg"), "|", prices);
    for (const std::string& price : prices) {
        SplitStdString(price, ":", parts);
        if (parts.size() == 2) product.PriceByCurrency[parts[0]] = std::strtof(parts[1].c_str(), nullptr);
    }
    return true;
}

std::string text(const XMLElement& parent, const char* name) {
    auto* e = parent.FirstChildElement(name);
    return e && e->GetText() ? e->GetText() : "";
}
int number(const XMLElement& parent, const char* name) { return std::atoi(text(parent, name).c_str()); }

// Reads a date, and adds `shift` seconds. 0 if it isn't a date.
uint32_t timeOf(const std::string& date, int64_t shift) {
    int64_t time = 0;
    return !date.empty() && API_StringToTimeEX(date, time) == 0 ? uint32_t(time + shift) : 0;
}

// Calls `read` with the root's first child, which contains the whole feed. False if there is none.
bool readFeed(const std::string& body, auto read) {
    tinyxml2::XMLDocument xml;
    if (xml.Parse(body.data(), body.size()) != tinyxml2::XML_SUCCESS || !xml.RootElement()) return false;
    auto* feed = xml.RootElement()->FirstChildElement();
    if (!feed) return false;
    read(*feed);
    return true;
}

// Calls `read` with each child of this name. Does nothing if `parent` is null.
void forEach(const XMLElement* parent, const char* name, auto read) {
    for (auto* e = parent ? parent->FirstChildElement(name) : nullptr; e; e = e->NextSiblingElement(name))
        read(*e);
}
constexpr const char* Entry = "array";  // the name of the entries in all lists of the feeds

void readActivities(const XMLElement& feed, auto read) {
    forEach(&feed, "ActivityReport", [&](const XMLElement& list) { forEach(&list, Entry, read); });
}

// Reads "kind:id:amount,kind:id:amount".
std::vector<T_ActivityIcon> iconsIn(const std::string& list) {
    std::vector<T_ActivityIcon> icons;
    std::vector<std::string> entries, parts;
    SplitStdString(list, ",", entries);
    for (const std::string& entry : entries) {
        SplitStdString(entry, ":", parts);
        if (parts.size() < 3) continue;
        icons.push_back({.kind = std::atoi(parts[0].c_str()),
                         .id = std::atoi(parts[1].c_str()),
                         .amount = std::atoi(parts[2].c_str())});
    }
    return icons;
}

std::vector<T_ActivityContent> contentsIn(const XMLElement* list) {
    std::vector<T_ActivityContent> contents;
    forEach(list, Entry, [&](const XMLElement& e) {
        T_ActivityContent& content = contents.emplace_back();
        if (e.FirstChildElement("Type")) content.Type = number(e, "Type");
        const std::string detail = text(e, "DetailContent");
        if (content.Type == IconContent)
            content.Icons = iconsIn(detail);
        else
            content.DetailContent = detail;
    });
    return contents;
}

std::vector<T_ActivityButton> buttonsIn(const XMLElement* list) {
    std::vector<T_ActivityButton> buttons;
    forEach(list, Entry, [&](const XMLElement& e) {
        buttons.push_back({.ButtonType = number(e, "ButtonType"),
                           .ButtonNameId = number(e, "ButtonNameId"),
                           .ButtonName = text(e, "ButtonName"),
                           .ButtonUrl = text(e, "ButtonUrl")});
    });
    return buttons;
}

// Reads an announcement. `index`: its place in the feed; `shift`: seconds that are added to its times.
T_ActivityInfo activityIn(const XMLElement& e, size_t index, int64_t shift) {
    return {.Index = int32_t(index),
            .starttime = timeOf(text(e, "starttime"), shift),
            .endtime = timeOf(text(e, "endtime"), shift),
            .TaskID = uint8_t(number(e, "TaskID")),
            .ImageIcon = uint8_t(number(e, "ImageIcon")),
            .SmallIcon = uint8_t(number(e, "SmallIcon")),
            .Name = text(e, "Name"),
            .Comment = text(e, "Comment"),
            .Time = text(e, "Time"),
            .RewardComment = text(e, "RewardComment"),
            .Url = text(e, "Url")};
}

// Reads a longer announcement. `index` and `shift`: as for `activityIn`.
T_ActivityInfoEx longActivityIn(const XMLElement& e, size_t index, int64_t shift) {
    const std::string start = text(e, "StartTime"), end = text(e, "EndTime");
    return {.Index = int32_t(index),
            .StartTime = timeOf(start, shift),
            .EndTime = timeOf(end, shift),
            .ImageIcon = uint8_t(number(e, "ImageIcon")),
            .SmallIcon = uint8_t(number(e, "SmallIcon")),
            .Name = text(e, "Name"),
            .StartTimeText = start,
            .EndTimeText = end,
            .Details = contentsIn(e.FirstChildElement("ActivityDetail")),
            .Buttons = buttonsIn(e.FirstChildElement("ActivityButton"))};
}

// Whether `last` was on today's day of the year. The year itself isn't compared.
bool seenToday(std::time_t last) {
    if (last <= 0) return false;
    const std::time_t now = engine::Time::calendar();
    std::tm then{}, today{};
    localtime_r(&last, &then);
    localtime_r(&now, &today);
    return then.tm_mon == today.tm_mon && then.tm_mday == today.tm_mday;
}

}  // namespace

InfoFeeds* InfoFeeds::Instance() {
    static InfoFeeds feeds;
    return &feeds;
}

// --- Requests

void InfoFeeds::CheckShopInfoInfo() {
    const double now = engine::Time::now();
    if (now - m_shopAsked < ShopPause || clientConfig().cashShop.empty()) return;
    m_shopAsked = now;
    const std::string url = withClock(clientConfig().cashShop, "&");
    ask(UrlAddQueryParam(url, "m_id", std::to_string(GetMainPlayer()->GetUserId())),
        &InfoFeeds::_completeShopInfo);
}

void InfoFeeds::_requestConfigInfo() {
    const double now = engine::Time::now();
    const int64_t user = GetMainPlayer()->GetUserId();
    if (user <= 0 || now - m_activitiesAsked < ActivityPause) return;
    m_activitiesAsked = now;
    const ClientConfig& config = clientConfig();
    if (!config.events.empty()) ask(withClock(config.events, "?"), &InfoFeeds::_completeActivityInfo);
    if (!config.eventsEx.empty()) ask(withClock(config.eventsEx, "?"), &InfoFeeds::_completeActivityInfoEx);

    if (!GameLogic::Instance()->serverConfig().shown.promotion) return;
    promotionNotice = !seenToday(g_nAppLastNoticeTime);
    if (std::exchange(m_promotionAsked, true)) return;
    ask(promotionAddress(), &InfoFeeds::_completeAppPromotion);
}

std::string InfoFeeds::promotionAddress() {
    PlatformImpl* platform = PlatformImpl::getInstance();
    return buildText("promotionService") +
           formatText(
               "/app-install/client-api.php?action=fetch-promotion&gid=%u&uid=%lld&platform=android&aid=%s"
               "&mac=%s",
               g_GameID, GetMainPlayer()->GetUserId(), platform->GetAndroidId(), platform->GetMacAddress());
}

bool InfoFeeds::TakeEventPage() {
    const int64_t now = GetMainPlayer()->GetServerTime();
    const int64_t start = m_pageStart + secondsToUtc(), end = m_pageEnd + secondsToUtc();
    const bool isLimited = m_pageStart && m_pageEnd;
    if (!m_pageIsDue || (isLimited && (now < start || now > end))) return false;
    m_pageIsDue = false;
    return true;
}

// --- Answers

void InfoFeeds::_completeShopInfo(const std::string& body) {
    Json::Value products;
    if (!CreateJsonValue(body, products) || (!products.isArray() && !products.isObject())) return;
    StaticDB::Instance()->ClearCashShopInfo();
    for (const Json::Value& element : products)
        if (T_CashShopInfo product; _initShopItem(element, product))
            StaticDB::Instance()->AddCashShopInfo(std::move(product));
    productsKnown();
}

void InfoFeeds::readHeader(const XMLElement& feed) {
    for (auto* e = feed.FirstChildElement(); e; e = e->NextSiblingElement()) {
        const std::string_view name = e->Name();
        const char* value = e->GetText();
        if (name == "isOpen") m_pageIsDue = value && std::atoi(value) == 1;
        if (!value) continue;
        // A text that isn't a date leaves the time as it is.
        const auto readTime = [&](uint32_t& field) {
            if (int64_t time = 0; API_StringToTimeEX(value, time) == 0) field = uint32_t(time);
        };
        if (name == "timezone") m_zone = std::atoi(value);
        if (name == "skew_timezone") m_skew = std::atoi(value);
        if (name == "starttime") readTime(m_pageStart);
        if (name == "endtime") readTime(m_pageEnd);
    }
}

void InfoFeeds::_completeActivityInfo(const std::string& body) {
    std::vector<T_ActivityInfo> activities;
    const bool read = readFeed(body, [&](const XMLElement& feed) {
        readHeader(feed);  // read first, since the time zone may follow after the activities
        const int64_t shift = secondsToUtc();
        readActivities(feed, [&](const XMLElement& e) {
            activities.push_back(activityIn(e, activities.size(), shift));
        });
    });
    if (!read) return;
    StaticDB::Instance()->ClearActivityInfo();
    for (T_ActivityInfo& info : activities) StaticDB::Instance()->AddActivityInfo(std::move(info));
}

void InfoFeeds::_completeActivityInfoEx(const std::string& body) {
    std::vector<T_ActivityInfoEx> activities;
    const bool read = readFeed(body, [&](const XMLElement& feed) {
        if (const std::string zone = text(feed, "Timezone"); !zone.empty()) m_zone = std::atoi(zone.c_str());
        const int64_t shift = secondsToUtc();
        readActivities(feed, [&](const XMLElement& e) {
            activities.push_back(longActivityIn(e, activities.size(), shift));
        });
    });
    if (!read) return;
    StaticDB::Instance()->ClearActivityInfoEx();
    for (T_ActivityInfoEx& info : activities) StaticDB::Instance()->AddActivityInfoEx(std::move(info));
}

void InfoFeeds::_completeAppPromotion(const std::string& body) {
    Json::Value reply;
    if (body.size() < ShortestPromotion || !CreateJsonValue(body, reply) || !reply.isObject()) return;
    promotion.state = int32_t(jsonAnyInt(reply, "error", -1));
    if (!promotion.isOffered()) return;
    const Json::Value& result = reply["result"];
    promotion.id = jsonAnyText(result, "id");
    promotion.title = jsonAnyText(result, "title");
    promotion.content = jsonAnyText(result, "content");
    promotion.image = jsonAnyText(result, "img");
    promotion.clickUrl = jsonAnyText(result, "click_url");
    promotion.appSign = jsonAnyText(result, "target_app_sign");
    promotion.pointName = jsonAnyText(result, "point_name");
    promotion.points = int32_t(jsonAnyInt(result, "points"));
    if (PlatformImpl::getInstance()->IsInstalled(promotion.appSign)) promotionNotice = false;
    promotionKnown();
}
