// Lists friends on VK whom the player can invite, ten on each page.
#pragma once

#include <map>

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

    void forget();
    int pages() const;
    void turn(int pages);
    void _reflashList();
    std::string _getPhoto(const T_VK_UserInfo& person);
    void _reflashPhoto(int64_t person);

    D_ListBox* m_list = nullptr;
    std::vector<T_VK_UserInfo> m_friends;
    std::map<int32_t, D_Canvas*> m_rows;  // the open page's rows, by the friend's id
    std::string m_file;
    bool m_isNew = false;
    int m_page = 0;
    int64_t m_owner = 0;  // the player whose friends `m_friends` are
    FacePictures m_photos;
};
