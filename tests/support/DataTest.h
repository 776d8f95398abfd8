// For tests that write their own data files: an empty folder of shipped files, and an empty writable one.
#pragma once

#include <filesystem>
#include <string>

class DataTest : public testing::Test {
protected:
    DataTest();
    ~DataTest() override;

    void ship(const std::string& name, const std::string& bytes);   // among the shipped files
    void write(const std::string& name, const std::string& bytes);  // in the writable folder

private:
    std::filesystem::path m_shipped, m_writable;
};
