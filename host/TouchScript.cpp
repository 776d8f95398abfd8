#include "host/TouchScript.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "engine/render/Image.h"
#include "engine/scene/Host.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Touch.h"
#include "host/Fingers.h"

using engine::TouchDispatcher;

namespace {

constexpr int LongestWait = 1'800;  // frames, in case the town never loads

}  // namespace

std::string TouchScript::read(const std::string& text) {
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line.substr(0, line.find('#')));
        int frame = 0;
        std::string action, key;
        if (!(words >> std::ws) || words.eof()) continue;
        words >> frame >> action >> std::ws;
        const std::string wrong = "line " + std::to_string(number) + " is no action: " + line;

        if (action == "open" || (action == "tap" && std::isalpha(words.peek()))) {
            words >> key;
            m_steps.push_back(
                {.frame = frame, .kind = action == "open" ? Step::Open : Step::Tap, .text = key});
        } else if (action == "tap" || action == "drag") {
            float x = 0, y = 0, toX = 0, toY = 0;
            int frames = 2;
            words >> x >> y;
            toX = x, toY = y;
            if (action == "drag") words >> toX >> toY >> frames;
            if (words.fail() || frames < 1) return wrong;
            const auto touch = [&](int when, TouchDispatcher::Phase phase, float atX, float atY) {
                m_steps.push_back({.frame = when, .kind = Step::Touch, .phase = phase, .x = atX, .y = atY});
            };
            touch(frame, TouchDispatcher::Down, x, y);
            for (int i = 1; action == "drag" && i < frames; ++i) {
                const float part = float(i) / float(frames - 1);
                touch(frame + i, TouchDispatcher::Moved, x + (toX - x) * part, y + (toY - y) * part);
            }
            touch(frame + frames, TouchDispatcher::Up, toX, toY);
        } else if (action == "text" || action == "shot") {
            std::getline(words, line);
            m_steps.push_back(
                {.frame = frame, .kind = action == "text" ? Step::Text : Step::Shot, .text = line});
        } else if (action == "key" && words >> key && (key == "back" || key == "menu")) {
            using engine::KeyDispatcher;
            m_steps.push_back({.frame = frame,
                               .kind = Step::Key,
                               .key = key == "menu" ? KeyDispatcher::Menu : KeyDispatcher::Back});
        } else if (float seconds = 0; action == "away" && words >> seconds) {
            m_steps.push_back({.frame = frame, .kind = Step::Away, .seconds = seconds});
        } else {
            return wrong;
        }
    }
    return {};
}

bool TouchScript::follow(std::istream& in, int frame) {
    std::string line;
    while (m_steps.empty() || m_steps.back().frame < frame) {
        if (!std::getline(in, line)) return false;
        m_steps.clear();
        if (std::string problem = read(line); !problem.empty()) std::fprintf(stderr, "%s\n", problem.c_str());
        for (Step& step : m_steps) step.frame += frame;
    }
    return true;
}

void TouchScript::tap(const std::string& control) {
    const auto place = placeOf(control);
    if (!place) return void(std::fprintf(stderr, "there is no %s to tap\n", control.c_str()));
    Fingers::tap(*place);
}

bool TouchScript::mustWait(int frame) const {
    return m_waited < LongestWait && isLoading && isLoading() &&
           std::ranges::any_of(m_steps, [frame](const Step& step) {
               return step.frame == frame &&
                      (step.kind == Step::Open || (step.kind == Step::Tap && !placeOf(step.text)));
           });
}

bool TouchScript::looksAt(int frame) const {
    return m_steps.empty() || m_steps.back().frame <= frame ||
           std::ranges::any_of(m_steps, [frame](const Step& step) { return step.frame == frame + 1; });
}

void TouchScript::play(int frame) {
    if (mustWait(frame)) {
        ++m_waited;
        for (Step& step : m_steps) step.frame += step.frame >= frame;
        return;
    }
    for (const Step& step : m_steps) {
        if (step.frame != frame) continue;
        switch (step.kind) {
            case Step::Touch: Fingers::touch(step.phase, 0, {step.x, step.y}); break;
            case Step::Tap: tap(step.text); break;
            case Step::Open: open(step.text); break;
            case Step::Text: engine::hostText(step.text); break;
            case Step::Key: engine::hostKey(step.key); break;
            case Step::Away:
                engine::hostPause();
                engine::hostSleep(step.seconds * 1000);
                engine::hostResume();
                break;
            case Step::Shot:
                if (engine::Image* picture = engine::hostPicture(); !picture)
                    std::fprintf(stderr, "%s: nothing has been drawn yet\n", step.text.c_str());
                else if (!picture->savePng(step.text))
                    std::fprintf(stderr, "can't write %s\n", step.text.c_str());
                break;
        }
    }
}
