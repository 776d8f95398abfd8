// The constructor lists the answers to the game's calls, by method.
#include "host/JavaSide.h"

#include <dlfcn.h>
#include <jni.h>
#include <sys/stat.h>

#include <algorithm>
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <random>

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

using engine::JavaValue;

namespace {

// Calls a function that the game offers to Java. Like a Java virtual machine, it finds the function by its
// exported name.
template <class Result = void, class... Args>
Result tellGame(const char* name, Args... args) {
    const std::string full = std::string("Java_com_InvokeHelper_") + name;
    auto function = reinterpret_cast<Result (*)(JNIEnv*, jclass, Args...)>(dlsym(RTLD_DEFAULT, full.c_str()));
    if (function) return function(nullptr, nullptr, args...);
    return Result();
}
jstring asJava(std::string& text) { return reinterpret_cast<jstring>(&text); }
jbyteArray asJava(std::vector<uint8_t>& bytes) { return reinterpret_cast<jbyteArray>(&bytes); }

// The numbers of the questions in assets/text/en/desktop.xml.
enum : uint32_t { TextBuyForNothing = 994400, TextInviteFriend, TextUseAccount };

constexpr jint Done = 1;  // tells the game that an invitation or a purchase has succeeded

constexpr size_t idBytes = 8;
constexpr const char* digits = "0123456789abcdef";

std::string randomBytes(size_t count) {
    std::random_device chance;
    std::string bytes(count, 0);
    for (char& byte : bytes) byte = char(chance());
    return bytes;
}

std::string toHex(const std::string& bytes) {
    std::string text;
    for (uint8_t byte : bytes) text += {digits[byte >> 4], digits[byte & 15]};
    return text;
}

std::string fromHex(const std::string& text) {
    std::string bytes;
    for (size_t i = 0; i + 1 < text.size(); i += 2) bytes += char(std::stoi(text.substr(i, 2), nullptr, 16));
    return bytes;
}

std::string mix(std::string text, const std::string& key) {
    for (size_t i = 0; i < text.size(); ++i) text[i] = char(text[i] ^ key[i]);
    return text;
}

// A WAV file with an even tone, in place of a recording: 8,000 samples a second, of one byte each.
std::vector<uint8_t> tone(int seconds) {
    constexpr uint32_t rate = 8'000, formatSize = 16, uncompressed = 1, channels = 1, sampleBytes = 1;
    constexpr double turnsEach = 440.0 / rate;
    const uint32_t samples = uint32_t(seconds) * rate;
    const auto number = [](uint32_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
        return text;
    };
    const std::string content = "WAVEfmt " + number(formatSize, 4) + number(uncompressed, 2) +
                                number(channels, 2) + number(rate, 4) + number(rate * sampleBytes, 4) +
                                number(sampleBytes, 2) + number(8 * sampleBytes, 2) + "data" +
                                number(samples, 4);
    const std::string header = "RIFF" + number(uint32_t(content.size()) + samples, 4) + content;
    std::vector<uint8_t> clip(header.begin(), header.end());
    for (uint32_t i = 0; i < samples; ++i)
        clip.push_back(uint8_t(128 + 90 * std::sin(i * turnsEach * 2 * M_PI)));
    return clip;
}

// A list of friends in the format of the social network. They have no pictures.
std::string friendsFromOutside() {
    constexpr const char *first[] = {"Vera", "Boris", "Nina", "Oleg", "Masha", "Pavel"},
                         *last[] = {"Kettle", "Lantern", "Thimble", "Bolster"};
    std::string items;
    for (int i = 0; i < 24; ++i)
        items += std::string(i ? "," : "") + R"({"id":)" + std::to_string(i + 1) + R"(,"first_name":")" +
                 first[i % 6] + R"(","last_name":")" + last[i / 6] + R"(","online":)" +
                 std::to_string(i % 2) + "}";
    return R"({"response":{"items":[)" + items + "]}}";
}

// For the log: an address without its parameters, which may contain the player's key.
std::string withoutQuery(const std::string& address) { return address.substr(0, address.find('?')); }

// The language of this computer, in two letters.
std::string language() {
    const char* name = std::getenv("LANG");
    return name && strlen(name) > 2 && name[2] == '_' ? std::string(name, 2) : "en";
}

// The answer of all other methods: nothing, 0, false or an empty text, as their type requires.
JavaValue emptyAnswer(std::string_view signature) {
    switch (signature[signature.find(')') + 1]) {
        case 'V': return {};
        case 'Z': return false;
        case 'I': return 0;
        default: return std::string();
    }
}

}  // namespace

JavaSide::JavaSide(std::string folder) : m_folder(std::move(folder)) {
    engine::makeFolder(m_folder);
    auto text = [](std::string value) { return [value](const Call&) -> JavaValue { return value; }; };
    answers["getMacAddress"] = answers["getMacAddressEx"] = answers["GetAndroidId"] = text(deviceId());
    answers["MobileInfo"] = text("Desktop");
    answers["getMobileVersion"] = text("13.0.0");
    answers["GetGameVersion"] = text("1.2.0");
    answers["getAppPackageName"] = text("com.fogwick.desktop");
    answers["getSysLanguage"] = text(language());
    answers["getCurrentMemory"] = [](const Call&) -> JavaValue { return 4'194'304; };  // KB
    answers["ExitGame"] = [this](const Call&) -> JavaValue {
        m_exited = true;
        return {};
    };
    for (const char* method : {"openBrowserSkip", "browserToJump", "browserToGoogleMarket"})
        answers[method] = [this](const Call& call) -> JavaValue {
            const std::string& address = std::get<std::string>(call.arguments.at(0));
            engine::log("browser: %s", withoutQuery(address).c_str());
            browse(address);
            // On a phone, a page covers the game, which waits until it is closed. Here the page opens beside
            // the game.
            if (call.method == "openBrowserSkip") engine::runOnMainThread([] { tellGame("WebColosed"); });
            return {};
        };
    answers["buyItem"] = [this](const Call& call) -> JavaValue {
        sell(std::get<std::string>(call.arguments.at(0)), std::get<std::string>(call.arguments.at(1)));
        return {};
    };
    for (const char* method : {"onInviteClicked", "onInviteOldClicked"})
        answers[method] = [this](const Call&) -> JavaValue {
            ask(TextInviteFriend, [] { tellGame("onInviteFriendCallBack", Done); });
            return {};
        };
    // The account with another service that a town can be linked to.
    answers["getGmail"] = [this](const Call&) -> JavaValue {
        ask(TextUseAccount, [this] {
            engine::runOnMainThread([name = mail, token = mailToken]() mutable {
                tellGame("GMailAccountName", asJava(name), asJava(token));
            });
        });
        return {};
    };
    answers["IsVkLogin"] = [](const Call&) -> JavaValue { return true; };
    answers["VKSDKInviteFriend"] = [this](const Call&) -> JavaValue {
        std::string file = m_folder + "/vk.json";
        engine::writeFile(file, friendsFromOutside());
        engine::runOnMainThread([file]() mutable { tellGame("onVKInviteFriendBack", asJava(file)); });
        return {};
    };
    answers["StartRecordVoice"] = [this](const Call&) -> JavaValue {
        m_recordsSince = engine::Time::now();
        constexpr jint volume = 60;  // of the tone that is recorded
        tellGame("PassVolume", volume);
        return {};
    };
    answers["EndRecordVoice"] = [this](const Call& call) -> JavaValue {
        record(std::get<int>(call.arguments.at(0)) != 0);
        return {};
    };
    for (const char* method : {"PlayVoice", "PlayLocalVoiceFile"})
        answers[method] = [](const Call&) -> JavaValue {
            engine::runOnMainThread([] { tellGame("PlayVoiceEndCallback"); });
            return {};
        };
}

void JavaSide::reportStart() {
    tellGame("DoInit");
    tellGame("HUBKInited");
}

int JavaSide::gameState() { return tellGame<jint>("GetState"); }

std::optional<JavaValue> JavaSide::call(const char*, const char* method, const char* signature,
                                        const std::vector<JavaValue>& arguments) {
    calls.push_back({method, arguments});
    auto answer = answers.find(method);
    return answer == answers.end() ? emptyAnswer(signature) : answer->second(calls.back());
}

// No money is paid: this only tells the game's servers that it was.
void JavaSide::sell(const std::string& product, const std::string& user) {
    if (store.empty()) return;
    ask(TextBuyForNothing, [product, address = store + "/buy?product=" + product + "&user=" + user] {
        engine::fetch({address}, [product](const auto& response) {
            std::string bought = product;
            if (response.ok()) tellGame("onVerifyPurchaseBack", Done, asJava(bought));
        });
    });
}

void JavaSide::record(bool cancelled) {
    if (cancelled) return;
    constexpr double longest = 15;
    const int seconds = int(std::min((engine::Time::now() - m_recordsSince) / 1000, longest));
    std::vector<uint8_t> clip = tone(seconds);
    tellGame("SendVoiceData", asJava(clip), jint(clip.size()), jint(seconds));
}

std::string JavaSide::deviceId() {
    const std::string file = m_folder + "/id";
    if (auto known = engine::readFile(file)) return *known;
    const std::string id = toHex(randomBytes(idBytes));
    engine::writeFile(file, id);
    return id;
}

// Mixes the text with a random key of its own length. The game stores the result, and this folder the key:
// neither is of use alone.
std::string JavaSide::protect(const std::string& text) {
    if (text == m_text) return m_protected;
    const std::string name = toHex(randomBytes(idBytes)), key = randomBytes(text.size());
    const mode_t others = umask(077);
    const bool kept = engine::writeFile(m_folder + "/" + name, key);
    umask(others);
    if (!kept) return {};
    m_text = text;
    m_protected = name + toHex(mix(text, key));
    return m_protected;
}

std::string JavaSide::unprotect(const std::string& text) {
    if (text.size() < 2 * idBytes || text.find_first_not_of(digits) != std::string::npos) return {};
    const auto key = engine::readFile(m_folder + "/" + text.substr(0, 2 * idBytes));
    const std::string mixed = fromHex(text.substr(2 * idBytes));
    if (!key || key->size() != mixed.size()) return {};
    m_protected = text;
    m_text = mix(mixed, *key);
    return m_text;
}
