#include "engine/audio/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <map>
#include <memory>

#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace engine::Audio {

namespace {

constexpr int Channels = 32;

struct Close {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};

enum { Closed, Open, Silent } device = Closed;
std::string musicBytes;  // are read from while the track plays
std::unique_ptr<Mix_Music, Close> music;
// Effects are short and come again: each is read once.
std::map<std::string, std::unique_ptr<Mix_Chunk, Close>> effects;
// What each channel plays now, so that an old handle doesn't stop a newer effect.
int playing[Channels];
int nextHandle = 1;

bool ready() {
    if (device == Closed) {
        device = Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0 ? Open : Silent;
        if (device == Silent) log("audio: none, since %s", Mix_GetError());
        if (device == Open) Mix_AllocateChannels(Channels);
    }
    return device == Open;
}

// Sounds may lie in a package, so their bytes go through the engine's files.
SDL_RWops* reader(const std::string& bytes) {
    static const char nothing = 0;
    return SDL_RWFromConstMem(bytes.empty() ? &nothing : bytes.data(), std::max(1, int(bytes.size())));
}

}  // namespace

void playMusic(const std::string& path, bool loop) {
    if (!ready()) return;
    stopMusic();
    musicBytes = readFile(path).value_or("");
    music.reset(Mix_LoadMUS_RW(reader(musicBytes), 1));
    if (!music || Mix_PlayMusic(music.get(), loop ? -1 : 1) != 0)
        log("audio: can't play %s: %s", path.c_str(), Mix_GetError());
}

void stopMusic() {
    if (music) Mix_HaltMusic();
    music.reset();
}

void pauseMusic() {
    if (music) Mix_PauseMusic();
}

void resumeMusic() {
    if (music) Mix_ResumeMusic();
}

int playEffect(const std::string& path, bool loop) {
    if (!ready()) return -1;
    auto [effect, added] = effects.try_emplace(path);
    if (added) {
        const std::string bytes = readFile(path).value_or("");
        effect->second.reset(Mix_LoadWAV_RW(reader(bytes), 1));
        if (!effect->second) log("audio: can't play %s: %s", path.c_str(), Mix_GetError());
    }
    int channel = effect->second ? Mix_PlayChannel(-1, effect->second.get(), loop ? -1 : 0) : -1;
    if (channel < 0) return -1;
    return playing[channel] = nextHandle++;
}

void stopEffect(int handle) {
    if (device != Open || handle < 0) return;
    for (int channel = 0; channel < Channels; ++channel)
        if (playing[channel] == handle && Mix_Playing(channel)) Mix_HaltChannel(channel);
}

void stopEffects() {
    if (device == Open) Mix_HaltChannel(-1);
}

void end() {
    stopMusic();
    stopEffects();
    effects.clear();
    if (device == Open) Mix_CloseAudio();
    // The next beginning looks for a device again.
    if (device != Closed) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device = Closed;
}

}  // namespace engine::Audio
