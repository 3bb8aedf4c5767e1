# What `cmake --install` puts in place: the library, its headers, and what pkg-config ("velk") and
# find_package(Velk) need to find them, wherever the tree is moved later.
include(GNUInstallDirs)
include(CMakePackageConfigHelpers)
set(package_folder ${CMAKE_INSTALL_LIBDIR}/cmake/Velk)

install(TARGETS VelkCore EXPORT VelkTargets)
install(DIRECTORY include/ DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})

install(EXPORT VelkTargets NAMESPACE Velk:: DESTINATION ${package_folder} FILE VelkConfig.cmake)
write_basic_package_version_file(VelkConfigVersion.cmake COMPATIBILITY SameMajorVersion)
install(FILES ${PROJECT_BINARY_DIR}/VelkConfigVersion.cmake DESTINATION ${package_folder})

file(RELATIVE_PATH prefix_from_pc ${CMAKE_INSTALL_FULL_LIBDIR}/pkgconfig ${CMAKE_INSTALL_PREFIX})
configure_file(cmake/velk.pc.in velk.pc @ONLY)
install(FILES ${PROJECT_BINARY_DIR}/velk.pc DESTINATION ${CMAKE_INSTALL_LIBDIR}/pkgconfig)

# What the library knows of a target's messages, for users who have to adapt it to theirs.
install(FILES ${PROJECT_BINARY_DIR}/src/modem.xml ${PROJECT_BINARY_DIR}/src/ap.xml
        DESTINATION ${CMAKE_INSTALL_DOCDIR})
