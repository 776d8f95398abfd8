// Lists friends on VK whom the player can invite, ten on each page.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Logic/Friends/FacePictures.h"
#include "Classes/Logic/Friends/VkFriends.h"
#include "Classes/UI/Base/EdgePanel.h"

class D_ListBox;

class VkInvitesFrame : public EdgePanel {
public:
    VkInvitesFrame();
    static VkInvitesFrame* Instance() { return single<VkInvitesFrame>(); }

    // Called when the platform has written the list into `file`. It is read when the panel is next drawn.
    void InitFriendData(const std::string& file);
    void LoadFrame() override;

protected:
    void _initUI() override;
    void _setText() override;
    void tipClick() override;
    void slides(bool in) override;

private:
    static constexpr int RowsPerPage = 10;

    void clearFriends();
    int pages() const;    // number of pages, at least 1
    void turn(int by);    // turns this many pages on; negative: back
    void _reflashList();  // shows the open page
    // Returns the file of the friend's picture, or a default picture until that file has been downloaded.
    std::string _getPhoto(const T_VK_UserInfo& person);
    void _reflashPhoto(int64_t id);  // called when a friend's picture has arrived: shows it

    D_ListBox* m_list = nullptr;
    std::vector<T_VK_UserInfo> m_friends;
    std::map<int32_t, D_Canvas*> m_rows;  // the open page's rows, by the friend's id
    std::string m_file;
    bool m_fileIsNew = false;  // `m_file` hasn't been read yet
    int m_page = 0;            // from 0
    int64_t m_owner = 0;       // the player whose friends `m_friends` are
    FacePictures m_photos;
};
