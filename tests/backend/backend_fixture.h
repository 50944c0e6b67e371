// For tests of the code that talks to the backend. TestContext takes the place of the game and notes what is reported
// to it. BackendTest runs a server whose replies are set by each test.
#pragma once

#include "backend/backend_sink.h"
#include "engine/log.h"
#include "engine/net/server_loop.h"
#include "engine/scene.h"
#include "tests/own_address.h"

#include <gtest/gtest.h>
#include <mutex>
#include <thread>

namespace tidewake {

class TestContext : public Component, public IBackendSink, public IPushTokenSource {
public:
    void Error(const BackendAPI& api, const BackendRequest& br) override {
        Notes += "error:" + std::string(api.GetModuleName()) + std::to_string(br.GetStatusCode()) + " ";
    }
    void FatalError(const std::string& message, const std::string& reason) override {
        Notes += "fatal:" + message + "," + reason + " ";
    }
    void ForceUpdate(const std::string& url) override { Notes += "update:" + url + " "; }
    std::shared_ptr<User> CurrentUser() const override { return Current; }
    BackendEvents& Events() override { return Manager->Events(); }
    std::string PushToken() const override { return "push"; }
    Event<const std::string&>& TokenReceivedEvent() override { return PushEvent; }

    void Note(const std::string& text) { Notes += text + " "; }
    // Returns a callback that adds this name to the notes.
    template<class... Args> Callback<Args...> Noting(const std::string& name) {
        return {*this, [this, name](Args...) { Note(name); }};
    }

    BackendManager* Manager = nullptr;
    std::shared_ptr<User> Current;
    Event<const std::string&> PushEvent;
    std::string Notes;
};

class BackendTest : public testing::Test {
protected:
    BackendTest() {
        Context.Manager = &NewChild<BackendManager>(Context).Setup(OwnAddress());
        EXPECT_TRUE(_loop.ListenHttp(OwnAddress(), 8080, [this](const ServerRequest& request) {
            std::lock_guard lock(_lock);
            _requests += request.Method + " " + request.Target + "\n";
            _lastBody = request.Body;
            _lastAuthorization = request.Authorization;
            auto answer = _answers.find(request.Target);
            return answer == _answers.end() ? _answer : answer->second;
        }));
        _thread = std::thread([this] { _loop.Run(); });
    }
    ~BackendTest() override {
        _loop.Stop();
        _thread.join();
    }

    void AnswerWith(int status, std::string body = "") {
        std::lock_guard lock(_lock);
        _answer = {status, std::move(body)};
    }
    void AnswerWith(const std::string& target, int status, std::string body) {
        std::lock_guard lock(_lock);
        _answers[target] = {status, std::move(body)};
    }
    std::string TakeRequests() {
        std::lock_guard lock(_lock);
        return std::exchange(_requests, "");
    }
    std::string LastBody() {
        std::lock_guard lock(_lock);
        return _lastBody;
    }
    std::string LastAuthorization() {
        std::lock_guard lock(_lock);
        return _lastAuthorization;
    }

    // Runs frames until the condition is true or the time is up.
    template<class Condition> bool Until(Condition condition, double seconds = 10) {
        for (double end = Clock::Seconds() + seconds; !condition() && Clock::Seconds() < end;) {
            TestScene.RunFrame(1 / 60.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }
    std::string TakeNotes() { // waits for the first note
        Until([&] { return !Context.Notes.empty(); });
        return std::exchange(Context.Notes, "");
    }

    Scene TestScene;
    TestContext& Context = NewChild<TestContext>(TestScene.Root());
    Session Login{"me", "secret"};

private:
    std::mutex _lock;
    ServerAnswer _answer;
    std::unordered_map<std::string, ServerAnswer> _answers; // by request target
    std::string _requests, _lastBody, _lastAuthorization;
    ServerLoop _loop;
    std::thread _thread;
};

}
