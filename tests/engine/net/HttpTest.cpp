// Requests over HTTP and HTTPS to local servers: answers, failures and delays.
#include <httplib.h>
#include <openssl/x509v3.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/base/MainThread.h"
#include "engine/base/Ref.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "tests/support/WebServer.h"

using engine::HttpResponse;

namespace {

// A local server for HTTPS, with a certificate of its own.
struct SecureServer {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = certify(key);
    httplib::SSLServer server{certificate, key};
    std::string address = "127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
    std::thread thread = serve(server);

    ~SecureServer() {
        server.stop();
        thread.join();
        X509_free(certificate);
        EVP_PKEY_free(key);
    }

    static X509* certify(EVP_PKEY* key) {
        X509* made = X509_new();
        X509_set_version(made, X509_VERSION_3);
        constexpr long day = 86'400;  // seconds
        X509_gmtime_adj(X509_getm_notBefore(made), -day);
        X509_gmtime_adj(X509_getm_notAfter(made), day);
        X509_NAME* name = X509_get_subject_name(made);
        const auto* text = reinterpret_cast<const unsigned char*>("sample");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
        X509_set_issuer_name(made, name);
        X509_EXTENSION* place = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
        X509_add_ext(made, place, -1);
        X509_EXTENSION_free(place);
        X509_set_pubkey(made, key);
        X509_sign(made, key, EVP_sha256());
        return made;
    }

    void writeCertificate(const std::string& path) const {
        std::FILE* file = std::fopen(path.c_str(), "w");
        PEM_write_X509(file, certificate);
        std::fclose(file);
    }
};

struct HttpTest : testing::Test {
    // The game reads its trusted certificates once, at the first request. So all tests share a folder with
    // the certificate of `studio`, and a downloaded package with that of `impostor`. The package is
    // searched first.
    static void SetUpTestSuite() {
        studio = std::make_unique<SecureServer>();
        impostor = std::make_unique<SecureServer>();
        const std::string root = testing::TempDir() + "http";
        engine::makeFolder(root + "/package");
        studio->writeCertificate(root + "/cacert.pem");
        impostor->writeCertificate(root + "/package/cacert.pem");
        engine::hostFolders(root, root);
        constexpr bool front = true;
        engine::addSearchPath(root + "/package", front);
    }
    static void TearDownTestSuite() {
        std::filesystem::remove_all(engine::writablePath());
        studio.reset();
        impostor.reset();
    }
    static inline std::unique_ptr<SecureServer> studio, impostor;

    HttpTest() {
        server.Get("/hello",
                   [](const auto&, auto& answer) { answer.set_content("good evening", "text/plain"); });
        server.Get("/moved", [](const auto&, auto& answer) { answer.set_redirect("/hello"); });
        server.Delete("/moved", [](const auto&, auto& answer) { answer.set_redirect("/old"); });
        server.Delete("/old", [](const auto&, auto& answer) { answer.set_content("gone", "text/plain"); });
        server.Get("/endless", [](const auto&, auto& answer) {  // sends 40 MB, more than a request accepts
            answer.set_content(std::string(40 << 20, 'x'), "text/plain");
        });
        server.Get("/slow", [this](const auto&, auto& answer) {  // this page answers once `released` is set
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
        thread = serve(server);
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

TEST_F(HttpTest, get_put_post_and_delete_requests_return_their_answers) {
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

TEST_F(HttpTest, failed_requests_are_reported_to_the_caller) {
    HttpResponse missing = answerTo({url("/nobody")});
    EXPECT_EQ(missing.status, 404);
    EXPECT_FALSE(missing.ok());

    engine::HttpRequest impatient{url("/slow")};
    impatient.totalSeconds = 0.05;
    HttpResponse late = answerTo(impatient);
    EXPECT_EQ(late.status, -1);
    EXPECT_FALSE(late.error.empty());

    EXPECT_FALSE(answerTo({url("/endless")}).ok());
    EXPECT_FALSE(answerTo({"file:///etc/hostname"}).ok());
    EXPECT_FALSE(answerTo({""}).ok());
}

TEST_F(HttpTest, https_needs_a_trusted_certificate_and_redirects_only_to_https) {
    auto greet = [](const auto&, auto& answer) { answer.set_content("in secret", "text/plain"); };
    studio->server.Get("/hello", greet);
    impostor->server.Get("/hello", greet);
    studio->server.Get("/moved", [](const auto&, auto& answer) { answer.set_redirect("/hello"); });
    studio->server.Get("/plain", [this](const auto&, auto& answer) { answer.set_redirect(url("/hello")); });

    EXPECT_EQ(answerTo({"https://" + studio->address + "/moved"}).body, "in secret");
    for (const char* scheme : {"https://", "HTTPS://"})
        EXPECT_EQ(answerTo({scheme + studio->address + "/plain"}).body, "") << scheme;
    EXPECT_EQ(answerTo({"https://" + impostor->address + "/hello"}).status, -1);
}

TEST_F(HttpTest, a_slow_request_delays_no_other_and_keeps_its_callback_alive) {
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

TEST_F(HttpTest, no_answer_arrives_after_all_requests_were_cancelled) {
    bool called = false;
    engine::fetch({url("/hello")}, [&](const HttpResponse&) { called = true; });
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // the answer arrives, but isn't reported yet
    engine::endFetches();
    engine::runMainThreadTasks();
    EXPECT_FALSE(called);
}
