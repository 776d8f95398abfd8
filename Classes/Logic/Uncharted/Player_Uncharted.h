// The uncharted lands as other features ask about them: whether their season runs, and the player's stamina.
// The way into them isn't built yet.
#pragma once

class Message;

void InstallUncharted();

class Player_Uncharted {
public:
    static Player_Uncharted* Instance();

    bool IsActive() const { return m_status == Running && m_season > 0; }
    int GetSp() const { return m_status == Unknown ? 0 : m_sp; }  // stamina

    void Clear();
    void Update(float seconds);
    void Server_RespUnchartedInfo(const Message& message);
    void Server_RespUnchartedSycnMapinfo(const Message& message);

private:
    enum { Unknown = -1, Running = 0, Closed = 1, Ranking = 2 };
    int m_status = Unknown;
    int m_sp = 0;
    float m_season = 0;  // seconds left
};
