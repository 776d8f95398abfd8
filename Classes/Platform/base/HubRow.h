// What the hubs' tables share: actions that may answer, and the rows that nobody has filled.
#pragma once

#include <functional>
#include <string>
#include <type_traits>

// A feature's part of a row. It may answer true or false; Silent is the answer of one that returns nothing.
template <class Args, bool Silent>
class HubAction {
public:
    HubAction() = default;
    template <class F>
    requires std::is_invocable_v<F, const Args&> HubAction(F f)
        : m_action([f](const Args& args) {
              if constexpr (std::is_same_v<std::invoke_result_t<F, const Args&>, bool>) {
                  return f(args);
              } else {
                  f(args);
                  return Silent;
              }
          }) {}

    explicit operator bool() const { return bool(m_action); }
    bool operator()(const Args& args) const { return m_action && m_action(args); }

private:
    std::function<bool(const Args&)> m_action;
};

// A row that waits for its feature.
struct MissingRow {
    std::string feature;  // its word in every folder
    std::string row;
};
