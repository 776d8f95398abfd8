// The interface effects of a screen. What is still running stops with the object that started it.
//
//     m_glow.play(33, m_card);     another glow takes the place of this one
//     m_stars.add(17, cell); …     several at once
//     m_stars.stop();
#pragma once

#include <functional>
#include <vector>

namespace engine {
class Node;
}
struct EffectOptions;

class Effects {
public:
    Effects() = default;
    Effects(const Effects&) = delete;
    Effects& operator=(const Effects&) = delete;
    ~Effects() { stop(); }

    void play(int effect, engine::Node* on, std::function<void(int handle)> ended = {}) {
        stop();
        add(effect, on, std::move(ended));
    }
    // The handle, for what else UIEffectPlayer does with an effect; -1 for one that there isn't.
    int add(int effect, engine::Node* on, std::function<void(int handle)> ended = {});
    int add(int effect, engine::Node* on, const EffectOptions& around);
    int add(int effect, engine::Node* on, const std::function<void(int)>& ended, const EffectOptions& around);
    // None of them reports its end.
    void stop();
    bool isPlaying() const;

private:
    std::vector<int> m_handles;
};
