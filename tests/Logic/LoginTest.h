// Logs in at the sample server as a player does. Tests can change the server before.
#pragma once

#include "Classes/Auth/AuthManager.h"
#include "tests/support/GameTest.h"

struct LoginTest : GameTest {
    testing::AssertionResult logsIn() {
        login();
        return inCity();
    }
    testing::AssertionResult inCity() {
        return until([this] { return game->GetState() == StateMainCity; });
    }
    // Forgets the account and the login servers, so that the next login begins anew.
    void forgetLogin() {
        game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
        AuthManager::Instance()->SetUserId(0);
    }
};
