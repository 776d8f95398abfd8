// Documents that web services offer beside the game: the products of the cash shop, current activities, and
// an app that the player may try.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Platform/base/Signal.h"

struct AppPromotion {
    std::string id, title, content, image, clickUrl, appSign, pointName;
    std::string picture;  // path of the downloaded image
    int32_t points = 0;
    int32_t state = Asked;  // `Asked`, then the service's error code; 0: there is a promotion
    static constexpr int32_t Asked = -2;
};

class InfoFeeds {
public:
    static InfoFeeds* Instance();
    static inline Signal<> productsKnown, promotionKnown;

    // Requests the products, at most once a minute: after a login, and when the shop opens.
    void CheckShopInfoInfo();
    // Requests activities and promotion when the game server is connected, at most every 5 seconds.
    void _requestConfigInfo();
    // The address from which the promotion is requested, and to which the client reports that it was seen.
    static std::string promotionAddress();
    // Called after a new client configuration, which may contain another shop.
    void ShopChanged() { m_shopAsked = Never; }

    // Values of the activity feed.
    uint32_t activitiesStart = 0, activitiesEnd = 0;
    bool activitiesOpen = false;
    // Whether the page of events has to open now. It returns true once per feed.
    bool TakeEventPage();
    AppPromotion promotion;
    bool promotionNotice = false;  // the player hasn't seen it today

    // Handle an answer. An invalid document changes nothing.
    void _completeShopInfo(const std::string& body);
    void _completeActivityInfo(const std::string& body);
    void _completeActivityInfoEx(const std::string& body);
    void _completeAppPromotion(const std::string& body);

private:
    bool m_promotionAsked = false;  // requested once until the game ends
    static constexpr double Never = -1e9;
    double m_shopAsked = Never, m_activitiesAsked = Never;  // ms
    int m_zone = 0, m_skew = 0;                             // hours
};
