#include "engine/net/Http.h"

#include <httplib.h>

#include <fstream>
#include <thread>

#include "engine/base/MainThread.h"
#include "engine/base/Ref.h"

using engine::HttpResponse;

namespace {

struct HttpTest : testing::Test {
    HttpTest() {
        server.Get("/hello",
                   [](const auto&, auto& answer) { answer.set_content("good evening", "text/plain"); });
        server.Get("/moved", [](const auto&, auto& answer) { answer.set_redirect("/hello"); });
        server.Delete("/moved", [](const auto&, auto& answer) { answer.set_redirect("/old"); });
        server.Delete("/old", [](const auto&, auto& answer) { answer.set_content("gone", "text/plain"); });
        server.Get("/endless", [](const auto&, auto& answer) {
            answer.set_content(std::string(40 << 20, 'x'), "text/plain");
        });
        server.Get("/slow", [this](const auto&, auto& answer) {
            while (!released) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            answer.set_content("at last", "text/plain");
        });
        server.Put("/cloud",
                   [](const auto& request, auto& answer) { answer.set_content(request.body, "text/plain"); });
        server.Post("/form", [](const auto& request, auto& answer) {
            answer.set_content(
                request.get_file_value("g_id").content + ":" + request.get_file_value("file").content,
                "text/plain");
        });
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
    }
    ~HttpTest() override {
        released = true;
        engine::endFetches();
        server.stop();
        thread.join();
    }

    std::string url(const std::string& path) { return "http://127.0.0.1:" + std::to_string(port) + path; }

    HttpResponse answerTo(engine::HttpRequest request) {
        std::optional<HttpResponse> answer;
        engine::fetch(std::move(request), [&](const HttpResponse& response) { answer = response; });
        waitUntil([&] { return answer.has_value(); });
        return answer.value_or(HttpResponse());
    }

    void waitUntil(const std::function<bool()>& done) {
        for (int i = 0; i < 10'000 && !done(); ++i) {
            engine::runMainThreadTasks();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    httplib::Server server;
    std::thread thread;
    std::atomic<bool> released = false;
    int port = 0;
};

}  // namespace

TEST_F(HttpTest, each_method_gets_its_answer) {
    EXPECT_EQ(answerTo({url("/moved")}).body, "good evening");

    engine::HttpRequest remove{url("/moved")};
    remove.method = "DELETE";
    EXPECT_EQ(answerTo(remove).body, "gone");

    engine::HttpRequest put{url("/cloud")};
    put.method = "PUT";
    put.body = std::string("with\0zero", 9);
    EXPECT_EQ(answerTo(put).body, put.body);

    const std::string file = testing::TempDir() + "http-test-upload";
    std::ofstream(file) << "a save";
    engine::HttpRequest form{url("/form")};
    form.method = "POST";
    form.fields = {{"g_id", "7"}};
    form.fileField = "file";
    form.filePath = file;
    EXPECT_EQ(answerTo(form).body, "7:a save");
}

TEST_F(HttpTest, every_failure_is_delivered) {
    HttpResponse missing = answerTo({url("/nobody")});
    EXPECT_EQ(missing.status, 404);
    EXPECT_FALSE(missing.ok());

    engine::HttpRequest impatient{url("/slow")};
    impatient.totalSeconds = 0.05;
    HttpResponse late = answerTo(impatient);
    EXPECT_EQ(late.status, -1);
    EXPECT_FALSE(late.error.empty());

    EXPECT_FALSE(answerTo({url("/endless")}).ok());  // nobody has asked for so much
    EXPECT_FALSE(answerTo({"file:///etc/hostname"}).ok());
    EXPECT_FALSE(answerTo({""}).ok());
}

TEST_F(HttpTest, a_slow_answer_holds_up_no_other_and_keeps_its_target) {
    engine::Weak<engine::Ref> target;
    std::string slow;
    {
        auto owner = engine::Ptr<engine::Ref>::adopt(new engine::Ref);
        target = owner.get();
        engine::fetch({url("/slow")}, [owner, &slow](const HttpResponse& response) { slow = response.body; });
    }
    EXPECT_EQ(answerTo({url("/hello")}).body, "good evening");
    EXPECT_TRUE(target.get());
    released = true;
    waitUntil([&] { return !slow.empty(); });
    EXPECT_EQ(slow, "at last");
    EXPECT_FALSE(target.get());
}

TEST_F(HttpTest, nothing_arrives_after_the_end) {
    bool called = false;
    engine::fetch({url("/hello")}, [&](const HttpResponse&) { called = true; });
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    engine::endFetches();
    engine::runMainThreadTasks();
    EXPECT_FALSE(called);
}
