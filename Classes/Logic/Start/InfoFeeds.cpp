#include "Classes/Logic/Start/InfoFeeds.h"

#include <json/value.h>
#include <tinyxml2.h>

#include <ctime>
#include <string_view>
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
constexpr size_t ShortestPromotion = 10;
constexpr int IconContent = 2;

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

std::string withClock(const char* format, const std::string& address) {
    return formatText(format, address, GetMainPlayer()->GetServerTime2());
}

// False for an element that lacks its id or its name.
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

// Converts a time of a feed, which is local to the feed's zone. 0 if it isn't a date.
uint32_t timeOf(const std::string& date, int64_t shift) {
    int64_t time = 0;
    return !date.empty() && API_StringToTimeEX(date, time) == 0 ? uint32_t(time + shift) : 0;
}
int64_t secondsToUtc(int zone, int skew) { return -int64_t(zone + skew) * 3600; }

// Calls `read` with the root's first child, which contains the whole feed. False if there is none.
template <class Read>
bool readFeed(const std::string& body, Read read) {
    tinyxml2::XMLDocument xml;
    if (xml.Parse(body.data(), body.size()) != tinyxml2::XML_SUCCESS || !xml.RootElement()) return false;
    auto* feed = xml.RootElement()->FirstChildElement();
    if (!feed) return false;
    read(*feed);
    return true;
}

// Reads the entries of a feed. Called last, since the time zone can follow after the entries.
template <class Read>
void readActivities(const XMLElement& feed, Read read) {
    constexpr const char *report = "ActivityReport", *entry = "array";
    for (auto* list = feed.FirstChildElement(report); list; list = list->NextSiblingElement(report))
        for (auto* e = list->FirstChildElement(entry); e; e = e->NextSiblingElement(entry)) read(*e);
}

std::vector<T_ActivityContent> contents(const XMLElement* list) {
    std::vector<T_ActivityContent> all;
    for (auto* e = list ? list->FirstChildElement("array") : nullptr; e; e = e->NextSiblingElement("array")) {
        T_ActivityContent& content = all.emplace_back();
        if (e->FirstChildElement("Type")) content.Type = number(*e, "Type");
        const std::string detail = text(*e, "DetailContent");
        if (content.Type != IconContent) {
            content.DetailContent = detail;
            continue;
        }
        std::vector<std::string> icons, parts;
        SplitStdString(detail, ",", icons);
        for (const std::string& icon : icons) {
            SplitStdString(icon, ":", parts);
            if (parts.size() < 3) continue;
            const auto number = [&](size_t i) { return std::atoi(parts[i].c_str()); };
            content.Icons.push_back({.kind = number(0), .id = number(1), .amount = number(2)});
        }
    }
    return all;
}

std::vector<T_ActivityButton> buttons(const XMLElement* list) {
    std::vector<T_ActivityButton> all;
    for (auto* e = list ? list->FirstChildElement("array") : nullptr; e; e = e->NextSiblingElement("array"))
        all.push_back({.ButtonType = number(*e, "ButtonType"),
                       .ButtonNameId = number(*e, "ButtonNameId"),
                       .ButtonName = text(*e, "ButtonName"),
                       .ButtonUrl = text(*e, "ButtonUrl")});
    return all;
}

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
    std::string url = withClock("%s&rnd_t=%u", clientConfig().cashShop);
    ask(UrlAddQueryParam(url, "m_id", std::to_string(GetMainPlayer()->GetUserId())),
        &InfoFeeds::_completeShopInfo);
}

void InfoFeeds::_requestConfigInfo() {
    const double now = engine::Time::now();
    const int64_t user = GetMainPlayer()->GetUserId();
    if (user <= 0 || now - m_activitiesAsked < ActivityPause) return;
    m_activitiesAsked = now;
    const ClientConfig& config = clientConfig();
    if (!config.events.empty())
        ask(withClock("%s?rnd_t=%u", config.events), &InfoFeeds::_completeActivityInfo);
    if (!config.eventsEx.empty())
        ask(withClock("%s?rnd_t=%u", config.eventsEx), &InfoFeeds::_completeActivityInfoEx);

    if (!GameLogic::Instance()->serverConfig().shown.promotion) return;
    promotionNotice = !seenToday(g_nAppLastNoticeTime);
    if (std::exchange(m_promotionAsked, true)) return;
    ask(promotionAddress(), &InfoFeeds::_completeAppPromotion);
}

std::string InfoFeeds::promotionAddress() {
    PlatformImpl* platform = PlatformImpl::getInstance();
    return buildText("promotionService") +
           formatText(
               "/app-install/client-api.php?action=fetch-promotion&gid=%u&uid=%lld&platform=%s&aid=%s"
               "&mac=%s",
               g_GameID, GetMainPlayer()->GetUserId(), "android", platform->GetAndroidId(),
               platform->GetMacAddress());
}

bool InfoFeeds::TakeEventPage() {
    const int64_t shift = secondsToUtc(m_zone, m_skew), now = GetMainPlayer()->GetServerTime();
    const int64_t start = activitiesStart + shift, end = activitiesEnd + shift;
    const bool due = activitiesOpen && (start <= 0 || end <= 0 || (start <= now && now <= end));
    if (due) activitiesOpen = false;
    return due;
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

void InfoFeeds::_completeActivityInfo(const std::string& body) {
    std::vector<T_ActivityInfo> activities;
    const bool read = readFeed(body, [&](const XMLElement& feed) {
        for (auto* e = feed.FirstChildElement(); e; e = e->NextSiblingElement()) {
            const std::string_view name = e->Name();
            const char* value = e->GetText();
            if (name == "isOpen") activitiesOpen = value && std::atoi(value) == 1;
            if (!value) continue;
            if (name == "timezone") m_zone = std::atoi(value);
            if (name == "skew_timezone") m_skew = std::atoi(value);
            int64_t time = 0;
            if (name == "starttime" && API_StringToTimeEX(value, time) == 0) activitiesStart = uint32_t(time);
            if (name == "endtime" && API_StringToTimeEX(value, time) == 0) activitiesEnd = uint32_t(time);
        }
        const int64_t shift = secondsToUtc(m_zone, m_skew);
        readActivities(feed, [&](const XMLElement& e) {
            T_ActivityInfo& info = activities.emplace_back();
            info.Index = int32_t(activities.size()) - 1;
            info.starttime = timeOf(text(e, "starttime"), shift);
            info.endtime = timeOf(text(e, "endtime"), shift);
            info.TaskID = uint8_t(number(e, "TaskID"));
            info.ImageIcon = uint8_t(number(e, "ImageIcon"));
            info.SmallIcon = uint8_t(number(e, "SmallIcon"));
            info.Name = text(e, "Name");
            info.Comment = text(e, "Comment");
            info.Time = text(e, "Time");
            info.RewardComment = text(e, "RewardComment");
            info.Url = text(e, "Url");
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
        const int64_t shift = secondsToUtc(m_zone, m_skew);
        readActivities(feed, [&](const XMLElement& e) {
            T_ActivityInfoEx& info = activities.emplace_back();
            info.Index = int32_t(activities.size()) - 1;
            info.StartTimeText = text(e, "StartTime");
            info.EndTimeText = text(e, "EndTime");
            info.StartTime = timeOf(info.StartTimeText, shift);
            info.EndTime = timeOf(info.EndTimeText, shift);
            info.ImageIcon = uint8_t(number(e, "ImageIcon"));
            info.SmallIcon = uint8_t(number(e, "SmallIcon"));
            info.Name = text(e, "Name");
            info.Details = contents(e.FirstChildElement("ActivityDetail"));
            info.Buttons = buttons(e.FirstChildElement("ActivityButton"));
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
