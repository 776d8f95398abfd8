#include "tools/assets/Sounds.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>
#include <sstream>
#include <vector>

#include "tools/assets/Expression.h"

namespace {

using Element = tinyxml2::XMLElement;

constexpr int rate = 22050;

// Pitches are counted in half tones from C0.
constexpr int Octave = 12;
int pitch(const std::string& note) {
    static const std::string names = "C D EF G A B";
    const size_t step = names.find(note[0]);
    if (note.size() < 2 || step == std::string::npos) throw Mistake("\"" + note + "\" is no note");
    const int raised = note[1] == '#';
    return int(step) + raised + Octave * (note.back() - '0');
}

double frequency(int tone) {
    static const int a4 = pitch("A4");
    return 440 * std::pow(2, double(tone - a4) / Octave);
}

// Returns the notes of an accompaniment: the beats of `bar` for one chord after the other. The notes 1, 3 and
// 5 are in the octave above `from`, so that there are no large jumps between chords; 8 is an octave above 1.
std::string accompany(const std::string& chords, const std::string& bar, const std::string& from) {
    static const char* const names[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    const int lowest = pitch(from);
    std::string notes;
    std::istringstream all(chords);
    for (std::string chord; all >> chord;) {
        const bool minor = chord.back() == 'm';
        const int root = pitch(chord.substr(0, chord.size() - minor) + "0");
        std::istringstream beats(bar);
        for (std::string beat; beats >> beat;) {
            const size_t length = std::min(beat.find('*'), beat.size());
            for (char sign : beat.substr(0, length)) {
                const int step = sign == '3' ? (minor ? 3 : 4) : sign == '5' ? 7 : 0;
                const int above = ((root + step - lowest) % Octave + Octave) % Octave;
                const int tone = lowest + above + (sign == '8' ? Octave : 0);
                notes += std::isdigit(uint8_t(sign)) ? names[tone % Octave] + std::to_string(tone / Octave)
                                                     : std::string(1, sign);
            }
            notes += beat.substr(length) + ' ';
        }
    }
    return notes;
}

// Returns a sample of a note that lasts `length` seconds, `t` seconds after its start.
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

void play(const Element& voice, double at, int higher, std::vector<double>& samples) {
    const char *wave = voice.Attribute("wave"), *bar = voice.Attribute("bar"),
               *from = voice.Attribute("from");
    const double beat = voice.DoubleAttribute("beat", 0.25), volume = voice.DoubleAttribute("volume", 0.4);
    const std::string once = voice.GetText() ? voice.GetText() : "";
    std::string written;
    for (int i = voice.IntAttribute("times", 1); i > 0; --i) written += once + ' ';
    if (bar) written = accompany(written, bar, from ? from : "G3");
    std::istringstream notes(written);
    at += voice.DoubleAttribute("at", 0);
    uint32_t noise = 1;
    for (std::string word; notes >> word;) {
        double length = beat;
        if (const size_t star = word.find('*'); star != std::string::npos) {
            length *= std::stod(word.substr(star + 1));
            word.resize(star);
        }
        std::istringstream chord(word == "-" ? "" : word);
        for (std::string note; std::getline(chord, note, '+');) {
            const double hertz = frequency(pitch(note) + higher);
            const size_t first = size_t(at * rate), count = size_t((length + 0.5) * rate);
            if (samples.size() < first + count) samples.resize(first + count);
            double smooth = 0;
            for (size_t i = 0; i < count; ++i) {
                const double value = sound(wave ? wave : "soft", hertz, double(i) / rate, length, noise);
                // The note of a puff sets whether it sounds low or high.
                smooth +=
                    (value - smooth) * (wave && std::string(wave) == "puff" ? std::min(1., hertz / 3000) : 1);
                // Fades the note out, so that there is no click at its end.
                samples[first + i] += smooth * volume * std::min(1., double(count - i) / 400);
            }
        }
        at += length;
    }
}

// Plays the voices of a sound, or the tunes of music one after the other. If a tune is played in another key,
// its drums don't change. Returns the length of music in seconds, and 0 for other sounds.
double play(const Element& sound, std::vector<double>& samples) {
    const char* order = sound.Attribute("order");
    if (!order) {
        for (auto voice = sound.FirstChildElement(); voice; voice = voice->NextSiblingElement())
            play(*voice, 0, 0, samples);
        return sound.DoubleAttribute("length", 0);
    }
    std::map<std::string, const Element*> tunes;
    for (auto tune = sound.FirstChildElement("Tune"); tune; tune = tune->NextSiblingElement("Tune"))
        tunes[tune->Attribute("name")] = tune;
    double at = 0;
    std::istringstream all(order);
    for (std::string name; all >> name;) {
        const size_t sign = std::min(name.find_first_of("+-"), name.size());
        const int higher = sign < name.size() ? std::stoi(name.substr(sign)) : 0;
        const auto tune = tunes.find(name.substr(0, sign));
        if (tune == tunes.end()) throw Mistake("there is no tune \"" + name + "\"");
        for (auto voice = tune->second->FirstChildElement(); voice; voice = voice->NextSiblingElement()) {
            const bool drum = voice->Attribute("wave", "thud") || voice->Attribute("wave", "puff");
            play(*voice, at, drum ? 0 : higher, samples);
        }
        at += tune->second->DoubleAttribute("length");
    }
    return at;
}

template <class Number>
void add(std::string& text, Number number) {
    text.append(reinterpret_cast<const char*>(&number), sizeof number);
}

std::string wav(const std::vector<float>& samples) {
    std::string data;
    for (float sample : samples) add(data, int16_t(sample * 32767));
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

// Packs music as Ogg Vorbis, to a tenth of its size.
std::string ogg(const std::vector<float>& samples) {
    constexpr float quality = 0.2f;
    constexpr size_t portion = 4096;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state dsp;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 1, rate, quality) != 0) throw Mistake("music can't be packed");
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&dsp, &info);
    vorbis_block_init(&dsp, &block);
    ogg_stream_init(&stream, 1);

    std::string bytes;
    ogg_page page;
    const auto put = [&] {
        bytes.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
        bytes.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
    };
    ogg_packet packets[3];
    vorbis_analysis_headerout(&dsp, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page)) put();
    for (size_t at = 0, count = portion; count; at += count) {
        count = std::min(portion, samples.size() - at);
        if (count) std::copy_n(&samples[at], count, vorbis_analysis_buffer(&dsp, int(count))[0]);
        vorbis_analysis_wrote(&dsp, int(count));  // 0 samples end the file
        while (vorbis_analysis_blockout(&dsp, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&dsp, &packets[0])) {
                ogg_stream_packetin(&stream, &packets[0]);
                while (ogg_stream_pageout(&stream, &page)) put();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) put();

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&dsp);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return bytes;
}

}  // namespace

bool isMusic(const Element& sound) { return sound.Attribute("length") || sound.Attribute("order"); }

std::string playScore(const std::string& score) {
    tinyxml2::XMLDocument document;
    document.Parse(score.data(), score.size());
    std::vector<double> samples;
    const Element& sound = *document.RootElement();
    // Music ends with its last bar, so that it can be repeated at once. Notes that are longer continue at its
    // beginning.
    if (const double length = play(sound, samples); length > 0) {
        const size_t bar = size_t(length * rate);
        for (size_t i = bar; i < samples.size(); ++i) samples[i - bar] += samples[i];
        samples.resize(bar);
    }
    std::vector<float> loud;
    for (double sample : samples) loud.push_back(float(std::tanh(sample) * 30000 / 32767));
    return isMusic(sound) ? ogg(loud) : wav(loud);
}
