/*
 * Posts one order to the control port of a local server and waits until the transfer is over.
 */
#pragma once
#include <curl/curl.h>
#include <gtest/gtest.h>

#include <string>

// Orders for a running local server, such as "fault" or "maintenance" (localserver/frame/Faults.h).
inline void ControlServer(const std::string& address, const std::string& operation, const std::string& wish) {
    CURL* curl = ::curl_easy_init();
    ::curl_easy_setopt(curl, CURLOPT_URL, ("http://" + address + ":8081/control/" + operation).c_str());
    ::curl_easy_setopt(curl, CURLOPT_POSTFIELDS, wish.c_str());
    ::curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, +[](char*, size_t, size_t size, void*) { return size; });
    // Checks the transfer alone: an HTTP error status still counts as CURLE_OK.
    EXPECT_EQ(::curl_easy_perform(curl), CURLE_OK);
    ::curl_easy_cleanup(curl);
}
