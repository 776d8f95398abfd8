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

void setJavaAnswers(JavaAnswers answers) {
    std::lock_guard guard(lock);
    current = std::move(answers);
}

JavaAnswers javaAnswers() {
    std::lock_guard guard(lock);
    return current;
}
