// The screens between the start and the main city, as the game controller knows them. Not built yet.
#pragma once

#include <string>

class LoginFrame {
public:
    static LoginFrame* Instance();

    // Begins the login: asks for the account of the device.
    void Show();
    // The line that says what the login is doing.
    void SetTips(const std::string& text);
    const std::string& tips() const { return m_tips; }

private:
    std::string m_tips;
};

class LoadFrame {
public:
    static LoadFrame* Instance();

    void SetProgress(float percent) { m_progress = percent; }
    float progress() const { return m_progress; }

private:
    float m_progress = 0;
};

enum E_AnnounceType {
    AnnounceMaintenance = 1,
    AnnounceUpdate = 2,
    AnnounceMustUpdate = 3,
    AnnounceBulletin = 4
};

class AnnounceFrame {
public:
    static AnnounceFrame* Instance();

    void SetAnnounce(const std::string& text) { m_text = text; }
    void Show(E_AnnounceType type);
    void Close() { m_type = 0; }
    bool IsShow() const { return m_type != 0; }
    int type() const { return m_type; }

private:
    std::string m_text;
    int m_type = 0;
};
