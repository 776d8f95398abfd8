// Documents that web services offer beside the game: the products of the cash shop, current activities, and
// an app that the player may try.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Platform/base/Signal.h"

namespace tinyxml2 {
class XMLElement;
}

// An offer to try an app of another publisher. The game shows its picture; the texts and the reward are only
// stored.
struct AppPromotion {
    std::string id, title, content;
    std::string image, clickUrl;  // addresses of the picture, and of the page that a tap on it opens
    std::string picture;          // where the image is stored once it is downloaded
    std::string appSign;          // the app's package name
    std::string pointName;        // `pointName`: the currency of the reward; `points`: its amount
    int32_t points = 0;

    static constexpr int32_t NoAnswer = -2;
    int32_t state = NoAnswer;  // after the answer: the service's error code; 0: there is a promotion
    bool isOffered() const { return state == 0; }
};

class InfoFeeds {
public:
    static InfoFeeds* Instance();
    static inline Signal<> productsKnown, promotionKnown;  // sent when the answer was read

    // --- Requests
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

    // --- Answers
    // Whether the page of events has to open now. It returns true at most once for each answer.
    bool TakeEventPage();
    AppPromotion promotion;
    bool promotionNotice = false;  // whether the promotion may open by itself

    // Read an answer. A document that can't be parsed changes nothing.
    void _completeShopInfo(const std::string& body);
    void _completeActivityInfo(const std::string& body);
    void _completeActivityInfoEx(const std::string& body);  // activities with pictures and several buttons
    void _completeAppPromotion(const std::string& body);

private:
    void readHeader(const tinyxml2::XMLElement& feed);
    // Returns the seconds that turn a time of the feeds into UTC when they are added.
    int64_t secondsToUtc() const { return -int64_t(m_zone + m_skew) * 3600; }

    static constexpr double Never = -1e9;
    double m_shopAsked = Never, m_activitiesAsked = Never;  // times of the last requests, in milliseconds
    bool m_promotionAsked = false;

    // From the head of the activity feeds. Their times are `m_zone` + `m_skew` hours ahead of UTC.
    int m_zone = 0, m_skew = 0;
    bool m_pageIsDue = false;  // the page of events has to open once between `m_pageStart` and `m_pageEnd`
    uint32_t m_pageStart = 0, m_pageEnd = 0;  // seconds since 1970, local to the feeds' zone
};
