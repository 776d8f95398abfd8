// The sample servers as a program; --help has its options.
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <thread>

#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "server/Clock.h"
#include "server/Feature.h"
#include "server/SampleServer.h"
#include "server/ServerBattle.h"

namespace {
volatile std::sig_atomic_t stopped = 0;
void stop(int) { stopped = 1; }

constexpr const char* help = R"(fogwick-server [options]
The sample servers, where the shipped configuration looks for them.
  --assets DIR   the game's files, in place of those of this build
  --lead DIR     take free ports, and write a configuration there that leads to them
  --memory FILE  the valley goes on as it was left, and is kept there
  --anew         what was kept is forgotten
  --quick        works take at most five seconds, in place of the tables' time
  --headless     games play here that have no window, and whose fights may be over sooner than a phone shows them
  --new          somebody plays for the first time, in place of Tilda
  --tour         somebody who has done so for an hour
  --later        somebody who has done so for months
  --at SECONDS   the device's clock says that it is so long after 1970 began
  --ahead HOURS  the valley's clock says that it is so much later, at least; a valley that is kept keeps that, too
  --released DIR  the games have the files in DIR: tables that differ are offered to them as an update
)";

// The options with a value, and those without one.
constexpr const char *valued[] = {"--assets", "--lead", "--memory", "--at", "--ahead", "--released"},
                     *plain[] = {"--anew", "--quick", "--headless", "--new", "--tour", "--later"};

// The value of each option; "yes" for the options in `plain`. Options that aren't given have an empty value.
using Options = std::map<std::string, std::string>;

Options read(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        if (std::ranges::count(plain, option)) {
            options[option] = "yes";
            continue;
        }
        if (!std::ranges::count(valued, option))
            throw std::runtime_error("unknown option \"" + option + "\"; --help names them all");
        if (++i == arguments.size()) throw std::runtime_error(option + " wants a value");
        options[option] = arguments[i];
    }
    return options;
}

void expectGuest(SampleServer& server, Options& options) {
    if (!options["--new"].empty())
        server.guest = sample::Newcomer;
    else if (!options["--tour"].empty())
        server.guest = sample::Learner;
    else if (!options["--later"].empty())
        server.guest = sample::Climber;
    else  // Tilda's town is linked to an account, so that she can chat
        server.documents["/public/CheckHasBind"] = R"({"errCode":0,"result":{"0":{"return":"1"}}})";
    if (server.guest == sample::Tilda && !options["--memory"].empty())
        sample::fairBulletin =
            "The Apple Fair is open at the edge of every hill. Bring your tokens and a big basket!";
}

void remember(SampleServer& server, Options& options) {
    const std::string& memory = options["--memory"];
    if (!options["--anew"].empty()) sample::Store::forget(memory);
    if (!memory.empty()) server.remember(memory);
}

// Sets the servers' clock, and returns by how many seconds it is ahead of the device's.
int64_t wakeClock(SampleServer& server, Options& options) {
    const std::string &moment = options["--at"], &hours = options["--ahead"];
    const int64_t device = moment.empty() ? engine::Time::calendar() : std::stoll(moment);
    return sample::wakeClock(server.world, device,
                             hours.empty() ? 0 : int64_t(std::stod(hours) * sample::Hour));
}

// Runs the servers until they are stopped, and then one step more, since a game that is closed during a
// battle reports it just before.
void serve(SampleServer& server, bool printsRequests) {
    for (bool last = false; !last;) {
        last = stopped;
        server.step();
        if (printsRequests)
            for (const SampleServer::Request& request : server.requests)
                std::printf("request %d\n", request.id);
        std::fflush(stdout);
        server.requests.clear();  // the servers may run for days
        server.urls.clear();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

}  // namespace

int main(int argc, char** argv) try {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (std::ranges::count(arguments, "--help")) {
        const bool isPrinted = std::fputs(help, stdout) >= 0;
        return isPrinted ? EXIT_SUCCESS : EXIT_FAILURE;
    }
    Options options = read(arguments);
    if (options["--assets"].empty())
        options["--assets"] =
            std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "assets";
    const std::string assets = std::filesystem::absolute(options["--assets"]);
    const std::string& lead = options["--lead"];
    const bool hasLead = !lead.empty();
    engine::hostFolders(assets, hasLead ? lead : ".");
    if (options["--quick"].empty()) sample::longestWait = sample::Unlimited;
    sample::ServerBattle::headlessGames = !options["--headless"].empty();
    sample::tables();  // some features need them from the start

    SampleServer server(hasLead ? SampleServer::Ports() : SampleServer::shippedPorts());
    expectGuest(server, options);
    remember(server, options);
    if (const std::string& released = options["--released"]; !released.empty())
        server.offerTables(assets, std::filesystem::absolute(released));
    const int64_t ahead = wakeClock(server, options);
    if (hasLead) {
        server.writeConfiguration(assets, lead);
        engine::writeFile(lead + "/ahead", std::to_string(ahead));  // for the games that use these servers
    }
    std::signal(SIGINT, stop);
    std::signal(SIGTERM, stop);
    std::printf("Fogwick's servers: %s, login %d, game %d\n", server.httpAddress().c_str(),
                server.loginPort(), server.gamePort());
    std::fflush(stdout);
    // With `--lead` nothing reads the output any more once the address was printed.
    const bool printsRequests = !hasLead;
    serve(server, printsRequests);
} catch (const std::exception& error) {
    std::fprintf(stderr, "fogwick-server: %s\n", error.what());
    return EXIT_FAILURE;
}
