// Documents that web services offer beside the game: the products of the cash shop, current activities, and
// an app that the player may try.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Platform/base/Signal.h"

struct AppPromotion {
    std::string id, title, content, image, clickUrl, appSign, pointName;
    std::string picture;  // where the image is stored once it is downloaded
    int32_t points = 0;
    int32_t state = Asked;  // `Asked`, then the service's error code; 0: there is a promotion
    static constexpr int32_t Asked = -2;
    bool isOffered() const { return state == 0; }
};

class InfoFeeds {
public:
    static InfoFeeds* Instance();
    static inline Signal<> productsKnown, promotionKnown;

    // Requests the products of the shop, at most once a minute unless the configuration has changed.
    void CheckShopInfoInfo();
    // Requests the activities, at most every 5 seconds, and the promotion at most once until the game ends.
    void _requestConfigInfo();
    // The address from which the promotion is requested, and to which the client reports that the player has
    // closed it.
    static std::string promotionAddress();
    // Allows the next request for products at once, since a new client configuration may contain another
    // shop.
    void ShopChanged() { m_shopAsked = Never; }

    // Values of the activity feed.
    uint32_t activitiesStart = 0, activitiesEnd = 0;
    bool activitiesOpen = false;
    // Whether the page of events has to open now. It returns true at most once for each answer.
    bool TakeEventPage();
    AppPromotion promotion;
    bool promotionNotice = false;  // whether it may open by itself

    // Handle an answer. A document that can't be parsed changes nothing.
    void _completeShopInfo(const std::string& body);
    void _completeActivityInfo(const std::string& body);
    void _completeActivityInfoEx(const std::string& body);
    void _completeAppPromotion(const std::string& body);

private:
    bool m_promotionAsked = false;  // it is requested once until the game ends
    static constexpr double Never = -1e9;
    double m_shopAsked = Never, m_activitiesAsked = Never;  // ms
    int m_zone = 0, m_skew = 0;                             // hours
};
