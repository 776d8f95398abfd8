#include "Classes/Platform/device/WebAddress.h"

#include <strings.h>

#include <algorithm>

#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"

std::string webHost(std::string_view address) {
    std::string text(address);
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char c) { return char(std::tolower(c)); });
    const size_t start = text.starts_with("http://") ? 7 : text.starts_with("https://") ? 8 : 0;
    if (start == 0) return {};
    // Browsers take a backslash for a slash, and whatever stands before an "@" for a user's name.
    std::string host = text.substr(start, text.find_first_of("/?#\\", start) - start);
    if (size_t at = host.rfind('@'); at != std::string::npos) host.erase(0, at + 1);
    const bool bracketed = host.starts_with('[');
    return host.substr(0, host.find(':', bracketed ? host.find(']') : 0));
}

static bool isSecret(std::string_view address) {
    return address.size() > 6 && strncasecmp(address.data(), "https:", 6) == 0;
}

bool isOwnPage(std::string_view address) {
    const std::string host = webHost(address);
    if (host.empty()) return false;
    // Where a service has an encrypted address, only encrypted pages belong to it.
    auto isAt = [&](const std::string& service) {
        return webHost(service) == host && (!isSecret(service) || isSecret(address));
    };
    // Social pages are in the configuration too, but not ours.
    const ClientConfig& c = clientConfig();
    for (const std::string* service : {&c.liveChat, &c.terms, &c.privacy, &c.cashShop, &c.forum, &c.submitBug,
                                       &c.payLiveChat, &c.onlineEvent, &c.events, &c.webShop, &c.handsShop,
                                       &c.homePage, &c.eventsEx, &c.giftBag, &c.shareAwards})
        if (isAt(*service)) return true;
    const auto accounts = buildList("accountServices");
    return std::any_of(accounts.begin(), accounts.end(), isAt);
}
