// Documents that the maker's services offer beside the game: what the cash shop sells, what goes on, and an
// app to try.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Platform/base/Signal.h"

struct AppPromotion {
    std::string id, title, content, image, clickUrl, appSign, pointName;
    std::string picture;  // where the image is kept
    int32_t points = 0;
    int32_t state = Asked;  // then the service's error code; 0: there is one
    static constexpr int32_t Asked = -2;
};

class InfoFeeds {
public:
    static InfoFeeds* Instance();
    static inline Signal<> productsKnown, promotionKnown;

    // At most once a minute: after a login, and when the shop opens.
    void CheckShopInfoInfo();
    // At most every 5 seconds: once the game server is connected.
    void _requestConfigInfo();
    // Where the promotion is asked for, and where it is told that it was seen.
    static std::string promotionAddress();
    // A new client configuration may name another shop.
    void ShopChanged() { m_shopAsked = Never; }

    // Of the activity feed.
    uint32_t activitiesStart = 0, activitiesEnd = 0;
    bool activitiesOpen = false;
    // Whether the page of events is due. It shows itself once for every feed.
    bool TakeEventPage();
    AppPromotion promotion;
    bool promotionNotice = false;  // the player hasn't seen it today

    // Handle an answer; nothing changes for what is no document.
    void _completeShopInfo(const std::string& body);
    void _completeActivityInfo(const std::string& body);
    void _completeActivityInfoEx(const std::string& body);
    void _completeAppPromotion(const std::string& body);

private:
    bool m_promotionAsked = false;  // once a run
    static constexpr double Never = -1e9;
    double m_shopAsked = Never, m_activitiesAsked = Never;  // ms
    int m_zone = 0, m_skew = 0;                             // hours
};
