#include "tools/assets/Sounds.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <sstream>
#include <vector>

#include "tools/assets/Expression.h"

namespace {

constexpr int rate = 22050;

double frequency(const std::string& note) {
    static const std::string names = "C D EF G A B";
    const size_t step = names.find(note[0]);
    if (note.size() < 2 || step == std::string::npos) throw Mistake("\"" + note + "\" is no note");
    const int raised = note[1] == '#';
    const int octave = note.back() - '0';
    return 440 * std::pow(2, (double(step) + raised - 9) / 12 + octave - 4);
}

// How one note of a kind sounds, t seconds after it began and for `length` seconds.
double sound(const std::string& wave, double hertz, double t, double length, uint32_t& noise) {
    const double turn = 2 * std::numbers::pi * hertz * t;
    if (wave == "soft") {
        const double swell = std::min({1., t / 0.06, std::max(0., (length * 1.15 - t) / (length * 0.4))});
        return swell * (std::sin(turn) + 0.25 * std::sin(2 * turn) + 0.08 * std::sin(3 * turn));
    }
    if (wave == "bell")
        return std::exp(-5 * t) * std::sin(turn) + 0.5 * std::exp(-8 * t) * std::sin(2.76 * turn) +
               0.25 * std::exp(-12 * t) * std::sin(5.4 * turn);
    if (wave == "pluck") {
        double sum = 0;
        for (int k = 1; k <= 6; ++k) sum += std::exp(-t * (2.5 + 1.8 * k)) * std::sin(k * turn) / k;
        return sum;
    }
    if (wave == "thud")  // the pitch falls as it dies away
        return std::exp(-14 * t) * std::sin(2 * std::numbers::pi * hertz * (1 - std::exp(-10 * t)) / 10);
    if (wave == "puff") {
        noise = noise * 1664525 + 1013904223;
        return std::exp(-9 * t) * (double(noise >> 8) / double(1 << 23) - 1);
    }
    throw Mistake("there is no wave \"" + wave + "\"");
}

void play(const tinyxml2::XMLElement& voice, std::vector<double>& samples) {
    const char* wave = voice.Attribute("wave");
    const double beat = voice.DoubleAttribute("beat", 0.25), volume = voice.DoubleAttribute("volume", 0.4);
    std::istringstream notes(voice.GetText() ? voice.GetText() : "");
    double at = voice.DoubleAttribute("at", 0);
    uint32_t noise = 1;
    for (std::string word; notes >> word;) {
        double length = beat;
        if (const size_t star = word.find('*'); star != std::string::npos) {
            length *= std::stod(word.substr(star + 1));
            word.resize(star);
        }
        std::istringstream chord(word == "-" ? "" : word);
        for (std::string note; std::getline(chord, note, '+');) {
            const double hertz = frequency(note);
            const size_t first = size_t(at * rate), count = size_t((length + 0.5) * rate);
            if (samples.size() < first + count) samples.resize(first + count);
            double smooth = 0;
            for (size_t i = 0; i < count; ++i) {
                const double value = sound(wave ? wave : "soft", hertz, double(i) / rate, length, noise);
                // Puffs are low or high as their note says.
                smooth +=
                    (value - smooth) * (wave && std::string(wave) == "puff" ? std::min(1., hertz / 3000) : 1);
                // No click where it is cut off.
                samples[first + i] += smooth * volume * std::min(1., double(count - i) / 400);
            }
        }
        at += length;
    }
}

template <class Number>
void add(std::string& text, Number number) {
    text.append(reinterpret_cast<const char*>(&number), sizeof number);
}

}  // namespace

std::string playScore(const std::string& score) {
    tinyxml2::XMLDocument document;
    document.Parse(score.data(), score.size());
    std::vector<double> samples;
    const auto& sound = *document.RootElement();
    for (auto voice = sound.FirstChildElement(); voice; voice = voice->NextSiblingElement())
        play(*voice, samples);
    // Music ends with its last bar, so that it can begin again at once.
    if (const double length = sound.DoubleAttribute("length", 0); length > 0) {
        const size_t bar = size_t(length * rate);
        for (size_t i = bar; i < samples.size(); ++i) samples[i - bar] += samples[i];
        samples.resize(bar);
    }

    std::string data;
    for (double sample : samples) add(data, int16_t(std::tanh(sample) * 30000));
    std::string wav = "RIFF";
    add(wav, uint32_t(36 + data.size()));
    wav += "WAVEfmt ";
    add(wav, uint32_t(16));
    for (int value : {1, 1}) add(wav, uint16_t(value));
    for (int value : {rate, rate * 2}) add(wav, uint32_t(value));
    for (int value : {2, 16}) add(wav, uint16_t(value));
    wav += "data";
    add(wav, uint32_t(data.size()));
    return wav + data;
}
