#include "Classes/Platform/base/ClientConfig.h"

ClientConfig& clientConfig() {
    static ClientConfig config;
    return config;
}
