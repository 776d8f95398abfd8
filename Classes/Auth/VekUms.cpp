#include "Classes/Auth/VekUms.h"

#include "Classes/Platform/base/BuildSettings.h"

VekUms& VekUms::Instance() {
    static VekUms services{buildList("accountServices")};
    return services;
}

std::string VekUms::GetUrl() {
    if (index >= addresses.size()) index = 0;
    return addresses.empty() ? "" : addresses[index];
}

void VekUms::NextUrl() {
    if (!addresses.empty()) index = uint8_t((index + 1u) % addresses.size());
}
