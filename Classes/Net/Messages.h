// Passes each message from the servers to the feature that has registered for its number.
#pragma once

#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "Classes/Net/Message.h"

namespace Messages {

using Handler = std::function<void(const Message&)>;

// Each feature registers its handlers in its install function. The handler's parameter decides on the
// message:
//
//     Messages::on(*playerSoup, &Soup::RespSoup);  // a model takes void RespSoup(const MSG_RESP_SOUP&)
//     Messages::on<MSG_RESP_SOUP>([](auto& soup) { … });
//     Messages::on(1413, *player, &Player::Upgraded);         // a record with several numbers: pass one;
//     Messages::on<MSG_RESP_UPGRADESOLDIER>(1413, upgraded);  // any other doesn't compile
//     Messages::on(4146, [] { … });                           // a message that contains only its number
//
// Nothing else is needed for a new message. A second handler replaces the first, with a line in the log.
void on(uint16_t id, std::function<void()> handler);
// For a handler that takes the whole message instead of a record.
void on(uint16_t id, Handler handler);
void on(uint16_t id, std::nullptr_t);  // removes the handler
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

// For a message that needs pictures that take long to read: `ready` returns true when they are there, and can
// start to read them. Until then this message and those after it wait, but only for a few frames.
void whenReady(uint16_t id, std::function<bool(const Message&)> ready);
template <KnowsNumber Record, class Function>
void whenReady(Function ready) {
    whenReady(numberOf<Record>, [=](const Message& message) {
        const Record record = message.as<Record>();
        return ready(record);
    });
}
// Whether the message can be handled now. False: it has to wait until its function from `whenReady` returns
// true.
bool isReady(const Message& message);

// Calls the handler for the message's number. Returns false if there is none.
bool dispatch(const Message& message);
// Called for messages without a handler: logs each number once. Tests replace it, so that they fail.
extern std::function<void(uint16_t id)> unknown;

// For tests and tools: called with every message, before its handler.
extern std::function<void(const Message&)> g_beforeHandler;

// Returns all numbers that have a handler.
std::vector<uint16_t> ids();

}  // namespace Messages
