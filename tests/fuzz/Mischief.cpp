#include "tests/fuzz/Mischief.h"

#include <cstdio>
#include <cstring>
#include <iterator>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Net/Messages.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "tests/fuzz/MadeUp.h"

// --- The diary

void Mischief::Diary::note(const std::string& change) {
    auto& next = changes[count++ % std::size(changes)];
    std::snprintf(next, sizeof next, "%s", change.c_str());
}

std::string Mischief::Diary::latestChanges() const {
    std::string all;
    for (uint32_t i = 0; i < std::size(changes) && i < count; ++i)
        all += std::string("\n    ") + changes[(count - 1 - i) % std::size(changes)];
    return all;
}

// --- Messages

Mischief::Mischief(SampleServer& server) : m_server(server) {
    constexpr size_t enough = 20;  // how many messages of each number are stored
    server.sent = [this](const std::string& message) {
        std::vector<std::string>& met = m_real[headOf(message).id];
        if (met.size() < enough) met.push_back(message);
    };
}

Mischief::~Mischief() { m_server.sent = nullptr; }  // the servers still send while the game closes

const std::string& Mischief::anyReal() {
    const auto& met = std::next(m_real.begin(), ptrdiff_t(dice(m_real.size())))->second;
    return met[dice(met.size())];
}

// Returns a message of each number in turn, so that in time each game state receives all of them.
std::string Mischief::nextOfAll() {
    static const std::vector<uint16_t> ids = Messages::ids();
    const uint16_t id = ids[diary->sent[GameLogic::Instance()->GetState()]++ % ids.size()];
    if (const auto met = m_real.find(id); met != m_real.end())
        return change(met->second[dice(met->second.size())]);
    ++diary->spoilt;
    diary->note(std::to_string(id) + ": made up");
    return madeUp(id, dice);
}

// Returns another value for a field that has `width` bytes.
uint64_t Mischief::changeValue(uint64_t value, size_t width) {
    switch (dice(5)) {
        case 0: return dice(2) ? value + 1 : value - 1;
        case 1: return dice(2) ? 0 : ~uint64_t(0);
        case 2: return uint64_t(1) << dice(width * 8);  // a single bit
        case 3: return dice(60);
        default: {  // a value that another message contains
            constexpr size_t head = sizeof(MsgHead);
            const std::string& other = anyReal();
            if (other.size() >= head + width)
                std::memcpy(&value, other.data() + head + dice(other.size() - head - width + 1), width);
            return value;
        }
    }
}

// Changes one or two fields. The function guesses where they are: fields are aligned, and have up to eight
// bytes.
std::string Mischief::change(std::string message) {
    constexpr size_t head = sizeof(MsgHead);
    for (size_t fields = 1 + dice(2); fields && message.size() > head; --fields) {
        const size_t width = size_t(1) << dice(4);
        const size_t at = (head + dice(message.size() - head)) / width * width;
        if (at < head || at + width > message.size()) continue;
        uint64_t before = 0;
        std::memcpy(&before, message.data() + at, width);
        const uint64_t after = changeValue(before, width);
        std::memcpy(message.data() + at, &after, width);
        char what[100];
        std::snprintf(what, sizeof what, "%u: %lld becomes %lld at %zu (%zu bytes)", headOf(message).id,
                      static_cast<long long>(before), static_cast<long long>(after), at, width);
        diary->note(what);
    }
    ++diary->spoilt;
    return message;
}

// Returns what is sent in place of a message. Of 64 messages 6 are spoilt; each step of `m_rage` doubles this
// number.
std::vector<std::string> Mischief::spoil(const std::string& message) {
    switch (dice(64 >> m_rage)) {
        case 0:
        case 1:
        case 2: return {change(message)};
        case 3: return {message, message};
        case 4: return {message, change(message)};
        case 5: m_late.push_back(message); return {};
        default: return {message};
    }
}

// --- In a copy

void Mischief::begin(uint32_t seed) {
    dice = Dice(seed);
    m_rage = dice(4);
    diary->count = 0;
    m_server.replaceMessage = [this](const std::string& message) { return spoil(message); };
}

void Mischief::act() {
    if (!m_late.empty() && !dice(20)) {
        m_server.send(m_late.back());
        m_late.pop_back();
    }
    for (size_t changed = dice(m_rage + 2); changed > 1; --changed) m_server.send(change(anyReal()));
    for (size_t next = dice(m_rage + 1); next; --next) m_server.send(nextOfAll());
    if (!dice(400)) m_server.hangUp();
    if (!dice(800)) AuthManager::Instance()->ChangeAccountByGuest();
    if (!dice(6)) {
        const engine::Size window = engine::Director::winSize();
        const engine::Point at{float(dice(size_t(window.width))), float(dice(size_t(window.height)))};
        for (int phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up})
            engine::hostTouch(phase, 0, at.x, at.y);
    }
}
