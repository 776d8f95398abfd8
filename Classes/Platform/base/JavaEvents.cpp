#include "Classes/Platform/base/JavaEvents.h"

#include <mutex>

namespace {
std::mutex lock;
JavaAnswers current;
}  // namespace

JavaEvents& javaEvents() {
    static JavaEvents events;
    return events;
}

void updateJavaAnswers(const std::function<void(JavaAnswers&)>& update) {
    std::lock_guard guard(lock);
    update(current);
}

JavaAnswers javaAnswers() {
    std::lock_guard guard(lock);
    return current;
}
