#include "engine/audio/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <future>
#include <map>
#include <memory>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/files/Files.h"

namespace engine::Audio {

namespace {

constexpr int Channels = 32;
// Arguments of SDL_mixer, which counts how often music plays, but how often effects are repeated.
constexpr int AllChannels = -1, AnyFreeChannel = -1;
constexpr int Endless = -1, PlayOnce = 1, NoRepeats = 0;
constexpr int ClosesReader = 1;
// Many effects may play at once in a battle, over the music: at full volume their sum would be distorted.
constexpr int Volume = MIX_MAX_VOLUME * 2 / 3;
constexpr int FadeStep = Volume / 12;  // per frame, when music replaces other music: 0.4 s

struct Close {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};

enum { Closed, Open, Silent } device = Closed;  // `Silent`: there is no device
struct Track {
    std::string path;
    bool loops = false;
    std::string bytes;  // the music is read from here while it plays
    std::unique_ptr<Mix_Music, Close> music;
};
std::shared_ptr<Track> track;
std::shared_ptr<Track> waiting;  // begins when `track` has faded out
int volume = Volume;             // of `track`
// Number of the last request to play or stop music. A track that was loaded for an older one isn't played.
int lastRequest = 0;
std::future<void> loading;  // loads music in another thread; the next `playMusic` waits for it
bool paused = false;        // music that is still being loaded then begins paused
// Effects by path. They are short and used often, so they stay in memory until `end`. Null: the file is
// broken.
std::map<std::string, std::unique_ptr<Mix_Chunk, Close>> effects;
// The handle of what each channel plays, so that an old handle doesn't stop a newer effect.
int playing[Channels];
int nextHandle = 1;

// Returns whether there is a device, which it opens if necessary.
bool openDevice() {
    if (device != Closed) return device == Open;
    constexpr int rate = 44100, speakers = 2, samplesAtOnce = 1024;
    if (Mix_OpenAudio(rate, MIX_DEFAULT_FORMAT, speakers, samplesAtOnce) != 0) {
        device = Silent;
        log("audio: none, since %s", Mix_GetError());
        return false;
    }
    device = Open;
    Mix_AllocateChannels(Channels);
    Mix_Volume(AllChannels, Volume);
    Mix_VolumeMusic(Volume);
    Mix_Init(MIX_INIT_OGG);
    return true;
}

// Lets SDL read a sound from memory, since the sound may come from inside a zip file. SDL accepts no empty
// memory: in its place, it gets a single zero.
SDL_RWops* reader(const std::string& bytes) {
    static const char nothing = 0;
    return SDL_RWFromConstMem(bytes.empty() ? &nothing : bytes.data(), std::max(1, int(bytes.size())));
}

// Replaces `track` by `waiting`, which may be null.
void playWaiting() {
    track = std::exchange(waiting, nullptr);
    if (!track) return;
    Mix_VolumeMusic(volume = Volume);
    if (Mix_PlayMusic(track->music.get(), track->loops ? Endless : PlayOnce) != 0)
        log("audio: no music: %s", Mix_GetError());
    if (paused) Mix_PauseMusic();
}

// Changes the volume by `step` in each frame, until another request. `waiting` replaces `track` once that is
// silent.
void fade(int step, int request) {
    if (!track || request != lastRequest) return;
    Mix_VolumeMusic(volume = std::clamp(volume + step, 0, Volume));
    if (volume == 0 || !Mix_PlayingMusic())
        playWaiting();
    else if (volume < Volume)
        runOnMainThread([=] { fade(step, request); });
}

// Runs in another thread: loads music, which then plays on the main thread.
void loadMusic(const std::string& path, bool loop, int request) {
    auto next = std::make_shared<Track>();
    next->path = path;
    next->loops = loop;
    next->bytes = readPath(path).value_or("");
    next->music.reset(Mix_LoadMUS_RW(reader(next->bytes), ClosesReader));
    if (!next->music) return log("audio: can't play %s: %s", path.c_str(), Mix_GetError());
    runOnMainThread([next, request] {
        if (request != lastRequest) return;
        waiting = next;
        if (!track) playWaiting();
    });
}

}  // namespace

void playMusic(const std::string& path, bool loop) {
    if (!openDevice()) return;
    if (std::exchange(paused, false)) stopMusic();
    waiting.reset();
    const bool goesOn = loop && track && track->loops && track->path == path && Mix_PlayingMusic();
    fade(goesOn ? FadeStep : -FadeStep, ++lastRequest);
    if (goesOn) return;
    loading = std::async(std::launch::async, [path, loop, request = lastRequest] {
        loadMusic(path, loop, request);
        SDL_TLSCleanup();  // SDL stores data for each thread that has called it
    });
}

void stopMusic() {
    ++lastRequest;
    if (track) Mix_HaltMusic();
    track.reset();
    waiting.reset();
}

void pauseMusic() {
    paused = true;
    if (track) Mix_PauseMusic();
}

void resumeMusic() {
    paused = false;
    if (track) Mix_ResumeMusic();
}

int playEffect(const std::string& path, bool loop) {
    if (!openDevice()) return -1;
    auto [effect, added] = effects.try_emplace(path);
    if (added) {
        const std::string bytes = readFile(path).value_or("");
        effect->second.reset(Mix_LoadWAV_RW(reader(bytes), ClosesReader));
        if (!effect->second) log("audio: can't play %s: %s", path.c_str(), Mix_GetError());
    }
    if (!effect->second) return -1;
    const int channel = Mix_PlayChannel(AnyFreeChannel, effect->second.get(), loop ? Endless : NoRepeats);
    if (channel < 0) return -1;
    return playing[channel] = nextHandle++;
}

void stopEffect(int handle) {
    if (device != Open || handle < 0) return;
    for (int channel = 0; channel < Channels; ++channel)
        if (playing[channel] == handle && Mix_Playing(channel)) Mix_HaltChannel(channel);
}

void stopEffects() {
    if (device == Open) Mix_HaltChannel(AllChannels);
}

void pauseEffects() {
    if (device == Open) Mix_Pause(AllChannels);
}

void resumeEffects() {
    if (device == Open) Mix_Resume(AllChannels);
}

void end() {
    stopMusic();
    loading = {};  // waits for its thread
    stopEffects();
    effects.clear();
    if (device == Open) Mix_CloseAudio();
    // The next sound looks for a device again.
    if (device != Closed) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device = Closed;
}

}  // namespace engine::Audio
