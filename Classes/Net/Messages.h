// The hub between message numbers and the features that answer them.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Net/Message.h"

namespace Messages {

using Handler = std::function<void(const Message&)>;

// Each feature installs its handlers from its own front door, by what they take:
//
//     Messages::on(*playerSoup, &Soup::RespSoup);  // a model takes void RespSoup(const MSG_RESP_SOUP&)
//     Messages::on<MSG_RESP_SOUP>([](auto& soup) { … });
//     Messages::on(1413, *player, &Player::Upgraded);         // a record with several numbers: say which,
//     Messages::on<MSG_RESP_UPGRADESOLDIER>(1413, upgraded);  // and one that isn't among them doesn't compile
//     Messages::on(4146, [] { … });                           // says no more than its number
//
// That is all that makes a message known; a second handler replaces the first, with a log line.
void on(uint16_t id, std::function<void()> handler);
// For who keeps messages as they came, whatever they are.
void on(uint16_t id, Handler handler);
void on(uint16_t id, std::nullptr_t);  // nobody any more
template <MessageRecord Record, class Function>
void on(Number<Record> id, Function handler) {
    on(uint16_t(id), Handler([handler = std::move(handler)](const Message& message) {
           const Record record = message.as<Record>();
           handler(record);
       }));
}
template <MessageRecord Record, class Function>
void on(Function handler) {
    on<Record>(Number<Record>(), std::move(handler));
}
template <class Model, class Owner, class Record>
void on(std::type_identity_t<Number<Record>> id, Model& model, void (Owner::*answer)(const Record&)) {
    on<Record>(id, [&model, answer](const Record& record) { (model.*answer)(record); });
}
template <class Model, class Owner, KnowsNumber Record>
void on(Model& model, void (Owner::*answer)(const Record&)) {
    on({}, model, answer);
}

// What needs much, pictures above all, asks for it here, and is heard once this says that all has come. The messages
// behind it wait, too, though not for long.
void whenReady(uint16_t id, std::function<bool(const Message&)> ready);
template <KnowsNumber Record, class Function>
void whenReady(Function ready) {
    whenReady(numberOf<Record>, [=](const Message& message) {
        const Record record = message.as<Record>();
        return ready(record);
    });
}
bool isReady(const Message& message);

// Calls the handler of the message's id. False when nobody takes it.
bool dispatch(const Message& message);
// Hears of those; tests have it fail. As long as nobody else does, the log says so once for each.
extern std::function<void(uint16_t id)> unknown;

// For tools that look on: hears every message before its handler does.
extern std::function<void(const Message&)> g_overhears;

// All that are taken.
std::vector<uint16_t> ids();

}  // namespace Messages
