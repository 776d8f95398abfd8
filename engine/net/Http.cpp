#include "engine/net/Http.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"

namespace engine {

void fetch(HttpRequest request, std::function<void(const HttpResponse&)> done) {
    log("http: not built yet, no answer from %s", request.url.c_str());
    runOnMainThread([done = std::move(done)] { done({}); });
}

}  // namespace engine
