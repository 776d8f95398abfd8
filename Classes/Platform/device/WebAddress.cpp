#include "Classes/Platform/device/WebAddress.h"

#include <strings.h>

#include <algorithm>
#include <cctype>

#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"

std::string webHost(std::string_view address) {
    std::string text(address);
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char c) { return char(std::tolower(c)); });
    size_t start = 0;
    for (std::string_view scheme : {"http://", "https://"})
        if (text.starts_with(scheme)) start = scheme.size();
    if (start == 0) return {};
    // Browsers take a backslash for a slash, and whatever stands before an "@" for a user's name.
    std::string host = text.substr(start, text.find_first_of("/?#\\", start) - start);
    if (size_t at = host.rfind('@'); at != std::string::npos) host.erase(0, at + 1);
    const bool bracketed = host.starts_with('[');
    return host.substr(0, host.find(':', bracketed ? host.find(']') : 0));
}

static bool isEncrypted(std::string_view address) {
    constexpr std::string_view scheme = "https:";
    return address.size() > scheme.size() && strncasecmp(address.data(), scheme.data(), scheme.size()) == 0;
}

bool isOwnPage(std::string_view address) {
    const std::string host = webHost(address);
    if (host.empty()) return false;
    // Where a service has an encrypted address, only encrypted pages belong to it.
    auto isAt = [&](const std::string& service) {
        return webHost(service) == host && (!isEncrypted(service) || isEncrypted(address));
    };
    // A new page of ours in `ClientConfig` has to be added here. Social networks aren't ours.
    const ClientConfig& c = clientConfig();
    for (const std::string* service : {&c.liveChat, &c.terms, &c.privacy, &c.cashShop, &c.forum, &c.submitBug,
                                       &c.payLiveChat, &c.onlineEvent, &c.events, &c.webShop, &c.handsShop,
                                       &c.homePage, &c.eventsEx, &c.giftBag, &c.shareAwards})
        if (isAt(*service)) return true;
    const auto accounts = buildList("accountServices");
    return std::any_of(accounts.begin(), accounts.end(), isAt);
}
