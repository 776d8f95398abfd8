// The interface effects of a screen, by their ids in xml/act/UIEffect.xml. They stop when this object is
// deleted.
//
//     m_glow.play(33, m_card);     another glow takes the place of this one
//     m_stars.add(17, cell); …     several at once
//     m_stars.stop();
#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace engine {
class Node;
}
struct EffectOptions;  // UIEffectPlayer.h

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
    // Returns a handle for `UIEffectPlayer`; -1 if nothing plays. `ended` is called with this handle when the
    // effect has ended.
    int add(int effect, engine::Node* on, std::function<void(int handle)> ended = {});
    int add(int effect, engine::Node* on, const EffectOptions& options);
    int add(int effect, engine::Node* on, const std::function<void(int handle)>& ended,
            const EffectOptions& options);
    // Stops all effects, without calling their `ended`.
    void stop();
    bool isPlaying() const;

private:
    std::vector<int> m_handles;
};
