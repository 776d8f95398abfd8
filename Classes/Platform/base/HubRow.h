// For tables to which features add functions, such as `Alerts` and `PaidActions`: the types of these
// functions, and the list of rows without one.
#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <utility>

// Makes a function of `Args` out of one that takes the values themselves.
template <class Args, class Answer, class... Values>
auto takingValues(std::function<Answer(Values...)> f) {
    return [f](const Args& args) {
        return [&]<size_t... I>(std::index_sequence<I...>) { return f(Values(args[I])...); }
        (std::index_sequence_for<Values...>());
    };
}

// A feature's function takes the values that were given as parameters, or `Args` for what came with them:
//     PaidActions::on(PayEvolve, [](int building, int kind) { … });
//     PaidActions::on(PayRemove, [](const PaidArgs& a) { … a.credits … });
// A value that wasn't given is 0.
template <class Args, class F>
auto takingArgs(F f) {
    if constexpr (std::is_invocable_v<F, const Args&>)
        return f;
    else
        return takingValues<Args>(std::function(f));
}

// A function that may return true or false. If it returns nothing, the result is `Silent`.
template <class Args, bool Silent>
class HubAction {
public:
    HubAction() = default;
    template <class F>
    requires(!std::is_same_v<F, HubAction>) HubAction(F f)
        : m_action([f = takingArgs<Args>(f)](const Args& args) {
              if constexpr (std::is_same_v<decltype(f(args)), bool>) {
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

// A function that a feature sets, and that always returns an answer.
template <class Args, class Answer>
struct HubAnswer : std::function<Answer(const Args&)> {
    HubAnswer() = default;
    template <class F>
    requires(!std::is_same_v<F, HubAnswer>) HubAnswer(F f)
        : std::function<Answer(const Args&)>(takingArgs<Args>(f)) {}
};

// A row whose function no feature has added yet.
struct MissingRow {
    std::string feature;
    std::string row;
};
